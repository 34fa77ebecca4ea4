/*
 * Puts the town hall's model on the board in its faction's colour, with a dice effect above it.
 * Show must run before Lift, since it creates the hall and the dice that Lift uses unchecked.
 */
#include "settlement/scene/TownHall.h"

#include "engine/core/Euler.h"
#include "settlement/scene/SettlementPoiParticleSystem.h"
#include "settlement/scene/SettlementScene.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

void TownHall::Show(int level, FactionColor faction) {
    constexpr int kHighest = 5;
    level = std::clamp(level, 1, kHighest);
    const auto model = _kit->TownHall(level);
    // Only the first call creates the hall and its dice; later ones change the mesh and material
    // in place.
    if (!_hall) {
        constexpr glm::vec3 kOverTower{0, 2.2f, -1.6f};
        _hall = _kit->Show(Host(), model);
        _dice = Host().Create<SettlementPoiParticleSystem>();
        _dice->Host().SetLocalPosition(kOverTower);
        _dice->SetUid(_model->PoiId());
    }
    _dice->ChangeDiceHeight(level);
    _hall->mesh = model;
    _hall->SetMaterial(_kit->Plain(TeamColor(faction)), 1);
}

void TownHall::Lift(bool isLifted) {
    BoardPiece::Lift(isLifted);
    isLifted ? _dice->Deplete() : _dice->Replenish();
    if (!_model->Kind().isShared) return;
    Node& model = _hall->Host();
    // Ends a turn still under way, so that spinning and turning back don't both move the model.
    _turn.Kill();
    if (isLifted)
        _turn = Animate(model, 3,
                        [&model](float t) {
                            // At t = 0.25 that is 90 degrees. With linear easing one round passes
                            // into the next at an even speed.
                            model.SetLocalRotation(FromEuler({0, 360 * t, 0}));
                        })
                    .SetEase(Ease::Linear)
                    .SetLoops(-1);
    else
        _turn = RotateLocal(model, glm::quat(1, 0, 0, 0), 1.5f);
}

void TownHall::OnTapped() { _settlement->TapFace({}); }

}  // namespace Orvex
