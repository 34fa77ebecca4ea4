/*
 * Hangs two dice over a settlement and shows them while it can be harvested and no toss is going
 * on. Toss signals, a new uid and a check once a second all lead to RefreshState, which compares
 * the wanted state with _isShown and acts only on a change.
 */
#include "settlement/scene/SettlementPoiParticleSystem.h"

#include "dice/DiceModels.h"
#include "engine/core/Euler.h"
#include "settlement/SettlementSignals.h"
#include "settlement/scene/BoardKit.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {

void SettlementPoiParticleSystem::OnCreate() {
    constexpr struct {
        glm::vec3 at, turn;
    } kPoses[] = {{{-1.5f, 0.5f, 0}, {20, 30, 35}}, {{1.5f, -0.5f, 0.4f}, {-30, 60, 15}}};
    _dice = Host().AddChild("HarvestDice");
    for (const size_t i : {0, 1}) {
        auto& die = _kit->Show(*_dice, _kit->Model("die", &DiceModels::Die));
        die.SetMaterial(_kit->Plain(DiceModels::kPair[i][0]));
        die.SetMaterial(_kit->Plain(DiceModels::kPair[i][1]), 1);
        die.Host().SetLocalPosition(kPoses[i].at);
        die.Host().SetLocalRotation(FromEuler(kPoses[i].turn));
    }
    // Zero size matches _isShown, which starts as false.
    _dice->SetLocalScale(glm::vec3(0));
    ChangeDiceHeight(1);
    On<DiceTossStarted>([this] { Deplete(); });
    On<DiceTossFinished>([this] { Replenish(); });
}

void SettlementPoiParticleSystem::SetUid(std::string uid) {
    _uid = std::move(uid);
    RefreshState();
}

void SettlementPoiParticleSystem::ChangeDiceHeight(int level) {
    // Levels 1 to 4 take their height from the table, so level 3 hangs at 17.25; other levels use
    // the highest.
    constexpr float kHeights[] = {15, 16, 17.25f, 18.5f}, kHighest = 22.6f;
    const bool isKnown = level >= 1 && level <= int(std::size(kHeights));
    _dice->SetLocalPosition({0, isKnown ? kHeights[level - 1] : kHighest, 0});
}

void SettlementPoiParticleSystem::Deplete() {
    _isDepleted = true;
    RefreshState();
}
void SettlementPoiParticleSystem::Replenish() {
    _isDepleted = false;
    RefreshState();
}

// They grow into sight, and are gone at once.
void SettlementPoiParticleSystem::RefreshState() {
    const bool show = !_isDepleted && _depletedTimer->IsHarvestable(PoiType::Settlement, _uid);
    if (std::exchange(_isShown, show) == show) return;
    // A growing tween still running would bring the dice back after their size is set to zero.
    _scale.Kill();
    if (show)
        _scale = Scale(*_dice, glm::vec3(_size), 0.5f).SetEase(Ease::OutBack);
    else
        _dice->SetLocalScale(glm::vec3(0));
}

void SettlementPoiParticleSystem::OnUpdate() {
    constexpr float kDegreesASecond = -60;
    // Turns them around their own upright axis, once in six seconds.
    if (_isShown)
        _dice->SetLocalRotation(_dice->LocalRotation() *
                                FromEuler({0, kDegreesASecond * Loop().clock.delta, 0}));
    // Whether they can be harvested may change without a signal, so it is asked again every
    // second.
    if (Loop().clock.gameTime < _nextCheck) return;
    _nextCheck = Loop().clock.gameTime + 1;
    RefreshState();
}

}  // namespace Orvex
