/*
 * Turns the physics of one thrown die into what its game needs to know. The body's triggers keep a
 * list of the tiles it lies on, and rewards and glow are worked out from that list and from the
 * die's rotation. InitializeForMinigame must come first: it supplies the game, to which the die
 * reports being picked up, thrown and done. How it ends depends on the game: in a dice raid it
 * destroys itself, otherwise it stays where it is so that the game can still read its tiles.
 */
#include "minigames/dicetoss/DiceMinigameDiceController.h"

#include "dice/DiceMinigameCameraController.h"
#include "dice/DiceModels.h"
#include "dice/DieShadow.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/TrailRenderer.h"
#include "engine/ui/Ui.h"
#include "minigames/dicetoss/BoardPieces.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/dicetoss/IDiceMinigameGenerator.h"
#include "protocol/inventory/Resource.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/Currency.h"
#include "settlement/scene/BoardKit.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

using namespace DiceSounds;

void DiceMinigameDiceController::OnCreate() {
    auto& model = _kit->Show(Host(), _kit->Model("mini die", [] {
        return DiceModels::DieOf({2, 1, 1, 1, 1, 1});
    }));
    model.SetMaterial(_kit->Plain(DiceModels::kPair[0][1]));
    model.SetMaterial(_kit->Plain(DiceModels::kPair[0][0]), 1);
    _model = model.Host();
    _model->SetLocalScale(glm::vec3(kHalf));
    ThrownDie::OnCreate();
    Host().Create<DieShadow>();
    // Picking it up calls on the game, which is not there until InitializeForMinigame.
    SetGrabbable(false);
    _body->triggerEntered.Add(*this, [this](Collider& other) { OnEntered(other); });
    _body->triggerExited.Add(*this, [this](Collider& other) { OnLeft(other); });
}

void DiceMinigameDiceController::InitializeForMinigame(IDiceMinigameGenerator& game, Node& worldPivot) {
    _game = &game;
    board = worldPivot;
    // Outside a raid the current place is kept, so the die must have been moved there before;
    // DiceTossGame calls this again when a waiting die has moved up.
    Keep(game.IsDiceRaid() ? glm::vec3(0) : Host().LocalPosition());
    SetGrabbable(true);
}

// --- In the player's hand

void DiceMinigameDiceController::OnPickedUp() { _game->SetLeadDie(*this); }
void DiceMinigameDiceController::OnThrown(const glm::vec3& velocity) {
    constexpr float kSlowly = 10;
    _isDragged = false;
    _game->HandleDieThrown(*this, velocity);
    _game->CameraController().UpdateCameraLerpTime(kSlowly);
}

// The nearer the finger is to the edge of the screen, the faster.
void DiceMinigameDiceController::PivotBoard() {
    constexpr float kSpeed = 40;
    const glm::vec2 screen = Ui::In(Scope()).ScreenSize(), corner = pivotBounds * screen,
                    finger = _throws->Swipes().Pointer();
    if (finger.y > corner.y) return;
    // Example: on a screen 1200 wide the corner is 396. A finger 99 from the left gives 1 - 99/396
    // = 0.75, so the board turns by -30 a second; at the edge it is -40, at the corner's inner end
    // 0.
    const auto turn = [&](float inside, float speed) {
        _game->CameraController().Pivot(Loop().clock.delta * (1 - inside / corner.x) * speed);
    };
    if (finger.x <= corner.x)
        turn(finger.x, -kSpeed);
    else if (finger.x >= screen.x - corner.x)
        turn(screen.x - finger.x, kSpeed);
}

// --- On the board

void DiceMinigameDiceController::OnUpdate() {
    // Limited to the lead die, or several held dice would each add their turn.
    if (Now() == State::Held && _game->LeadDie() == this) PivotBoard();
}

void DiceMinigameDiceController::OnFixedUpdate() {
    constexpr float kFollow = 0.1f;
    if (!_game) return;
    ThrownDie::OnFixedUpdate();
    // Dice dragged along close a part of the gap in each step: with a step of 0.02 that is 0.02 /
    // 0.1, a fifth. The limit of 1 keeps a long step from overshooting.
    if (const auto* lead = _game->LeadDie(); _isDragged && lead && lead != this)
        Host().SetPosition(glm::mix(Host().Position(), lead->Host().Position() + _leadDiceOffset,
                                    std::min(Loop().clock.fixedStep / kFollow, 1.f)));
}

void DiceMinigameDiceController::OnDone() {
    _skip->StopSkipping();
    _game->DieFinished(*this);
    if (!_game->IsDiceRaid()) return;
    if (Now() == State::Lost)
        Host().Destroy();
    else
        DisplayTileRewards();
}

void DiceMinigameDiceController::OnHit(const Collider& other, float speed) {
    const Node& hit = other.Host();
    if (hit.GetInParents<DiceMinigameOrvex>()) Fire(DiceImpactBoardSignal{speed});
    if (hit.GetInParents<DiceMinigameDiceController>()) Fire(DiceImpactDiceSignal{speed});
    if (hit.GetInParents<DiceMinigameRoad>()) Fire(DiceImpactRoadSignal{speed});
    if (hit.GetInParents<DiceMinigameHouse>()) Fire(DiceImpactHouseSignal{speed});
    if (hit.GetInParents<DiceMinigameRobber>()) Fire(DiceImpactRobberSignal{speed});
    Fire(DiceSettleSignal{speed});
}

void DiceMinigameDiceController::OnEntered(const Collider& other) {
    auto* tile = other.Host().GetInParents<DiceMinigameOrvex>();
    if (!_game || !tile) return;
    // A tile may be listed more than once, one entry for each volume entered, and OnLeft takes
    // back one at a time.
    _touched.emplace_back(*tile);
    if (!tile->IsSelected() && tile->HexType() != DiceMinigameResourceType::Desert) tile->Select(true);
}

void DiceMinigameDiceController::OnLeft(const Collider& other) {
    if (!_game) return;
    if (!_isInWater && Height() < 0 && other.Host().Get<DiceMinigameWater>()) FallIntoWater();
    auto* tile = other.Host().GetInParents<DiceMinigameOrvex>();
    // Score makes the body kinematic, and from then on the list stays as it was scored, for
    // BumpBoard and the payment.
    if (_body->IsKinematic() || !tile) return;
    const auto touched = std::ranges::find(_touched, tile, &Ref<DiceMinigameOrvex>::Get);
    if (touched != _touched.end()) _touched.erase(touched);
    const auto liesThere = [tile](const auto* die) {
        return std::ranges::count(die->_touched, tile, &Ref<DiceMinigameOrvex>::Get);
    };
    // The glow goes out when no die is left on the tile, this one included: it may still be in
    // another of its volumes.
    if (std::ranges::none_of(Loop().FindAll<DiceMinigameDiceController>(), liesThere)) tile->Select(false);
}

// It goes on falling out of sight.
Task<> DiceMinigameDiceController::FallIntoWater() {
    Fire(DiceImpactWaterSignal{glm::length(_body->Velocity())});
    _isInWater = true;
    _trail->emitting = false;
    const Spray drops{
        .colors = {Rgb(0xFFFFFF), Rgb(0x8FD3E8)}, .count = 30, .speed = 8, .angle = 50, .size = 0.3f};
    // Height is negative here, so taking it away lifts the spray to height zero: at -0.5 it starts
    // 0.5 above the die.
    _effects->Burst(Host().Position() - glm::vec3(0, Height(), 0), drops);
    if (!_game->IsDiceRaid()) _game->CameraController().ResetTracking();
    co_await Seconds(0.1f);
    Scale(*_model, glm::vec3(0), 0.5f);
}

Task<> DiceMinigameDiceController::DisplayTileRewards() {
    co_await Scale(*_model, glm::vec3(0), 0.5f);
    for (DiceMinigameOrvex* tile : DistinctTiles()) tile->Select(false);
    Host().Destroy();
}

// --- What it has brought

std::vector<DiceMinigameOrvex*> DiceMinigameDiceController::DistinctTiles() const {
    std::vector<DiceMinigameOrvex*> tiles;
    for (const auto& touched : _touched)
        if (touched && !std::ranges::count(tiles, touched.Get())) tiles.push_back(touched.Get());
    return tiles;
}

int DiceMinigameDiceController::GetDiceMultiplier() const {
    // Rotating each face's direction and comparing the heights tells which looks up. With the
    // doubled face at 0.9 and the best other at 0.4 the result is 2; a die on edge, with 0.7 for
    // both, gives 1.
    const auto height = [this](const glm::vec3& face) { return (Host().Rotation() * face).y; };
    const glm::vec3 highest = std::ranges::max(std::span(DiceModels::kFaces).subspan(1), {}, height);
    return height(DiceModels::kFaces.front()) > height(highest) ? 2 : 1;
}

void DiceMinigameDiceController::CelebrateDouble(size_t tiles) const {
    const int times = GetDiceMultiplier();
    if (times < 2 || _touched.empty()) return;
    FlytextVFX doubled{Host().Position(),
                       std::to_string(times) + "x" + (tiles > 1 ? std::to_string(tiles) : "")};
    JuiceVFX burst{.at = Host().Position(), .size = 0.4f};
    Play(*_effects, std::move(doubled));
    Play(*_effects, std::move(burst));
}

Resource::CurrencyProto DiceMinigameDiceController::GetTileRewards(int amountOfResource) const {
    Resource::CurrencyProto rewards;
    for (const Resource::ResourceType type : GetResourceTypesFromTiles()) {
        // Another amount replaces the settings for types up to ORE. With 5 given, a doubled die on
        // brick and gold earns 10 brick, and twice the set amount of gold.
        const bool isOther = amountOfResource >= 1 && type <= Resource::ORE;
        AddAmount(rewards, type,
                  GetDiceMultiplier() * (isOther ? amountOfResource : TilePays(type, *_gameMaster)));
    }
    return rewards;
}

std::vector<Resource::ResourceType> DiceMinigameDiceController::GetResourceTypesFromTiles() const {
    std::vector<Resource::ResourceType> types;
    // One entry for each tile, so two of the same kind pay twice; tiles without a resource drop
    // out.
    for (const DiceMinigameOrvex* tile : DistinctTiles())
        if (const auto type = ResourceOf(tile->HexType())) types.push_back(type);
    return types;
}

std::map<DiceMinigameResourceType, int> DiceMinigameDiceController::HexTypeToRewards(const Tiles& tiles) {
    std::map<DiceMinigameResourceType, int> counts;
    for (const auto& tile : tiles)
        if (tile) ++counts[tile->HexType()];
    return counts;
}

}  // namespace Orvex
