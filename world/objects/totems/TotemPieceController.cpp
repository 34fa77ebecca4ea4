/*
 * Stands the totem's figure on the map and animates it. Place sets where it stands and which way
 * it faces, and MoveIntoCurrentPosition then plays a walk to that same spot, so Place has to come
 * first. OnUpdate turns two states into movement: a running walk makes the figure hop, and an
 * empty totem balance, read by RefreshResting after a delay, makes it crouch and breathe.
 */
#include "world/objects/totems/TotemPieceController.h"

#include "app/screens/ScreenEntry.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Euler.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleRenderer.h"
#include "engine/render/Particles.h"
#include "engine/ui/Gestures.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/IPlayer.h"
#include "world/WorldSignals.h"
#include "world/looks/MapLook.h"
#include "world/objects/MapEntity.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/Map.h"

namespace Orvex {

static constexpr float kWalk = 20, kWalkSeconds = 3.5f;

void TotemPieceController::OnJoin() {
    _cameraTarget = Host().AddChild("CameraTarget");
    _cameraTarget->SetLocalPosition({0, 4, 0});
}

void TotemPieceController::OnCreate() {
    // A faction outside 1 to 3 still has to pick a model, so 0 is treated as 1.
    const int faction = std::clamp(int(_playerApi->PlayerFaction()), 1, 3);
    Node& disc = _look->Put(Host(), _look->Model(&MapModels::Disc), Use::Now, faction);
    disc.SetLocalPosition({0, 0.1f, 0});       // above the rim of the place
    Node& turned = Host().AddChild("Turned");  // models look south, nodes north
    turned.SetLocalRotation(FromEuler({0, 180, 0}));
    _figure =
        _look->Put(turned, _look->Model(&MapModels::Totem, MapModels::Animal(faction)), Use::Now, faction);
    _figure->SetLocalPosition({0, 0.95f, 0});
    _dreams = turned.AddChild("Dreams").Add<Particles>();
    _dreams->Host().SetLocalPosition({1.5f, 6, 0});
    _dreams->playOnEnable = false;
    _dreams->rate = 0.8f, _dreams->startLifetime = 3, _dreams->startSpeed = 1.6f;
    _dreams->shape = {.radius = 0.3f, .angle = 12, .rotation = {-90, 0, 0}};
    _dreams->sizeOverLife = Curve{{{0, 0.3f}, {0.7f, 1}, {1, 0}}};
    auto& bubbles = _dreams->Host().Add<ParticleRenderer>();
    bubbles.mesh = _look->Model(&MapModels::Dream);
    bubbles.SetMaterial(_look->Of(Use::Now));
    Host().Add<Collider>().SetBox({6, 9, 6}, {0, 4.5f, 0});
    Host().Add<TapGesture>().Tapped.Add(*this, &TotemPieceController::Greet);

    // Stopping the pending check first means that several currency signals in quick succession
    // lead to one check, a second after the last of them.
    On<PlatformApiCurrencySignal>([this] { _tiring.Stop(), _tiring = RefreshResting(1); });
    _tiring = RefreshResting(2);
    const auto show = [this] {
        Host().SetActive(_totems->IsTotemFeatureAvailable() &&
                         IsOnMap(ScreenEntry::Of(_screens->CurrentScreenId()).hud));
    };
    On<OpenScreenSignal>(show);
    On<CloseScreenSignal>(show);
}

void TotemPieceController::Place(const Rpc::TotemMapObjectEntity& totem, float offset) {
    _totem = std::make_shared<const Rpc::TotemMapObjectEntity>(totem);
    // A walk still running would go on moving the host away from the position set below.
    _walk.Kill();
    const LatLng goal = PlaceOf(_totem->goal_location());
    const glm::vec3 place = _map->LocationToGlobalMapPosition(goal);
    Host().SetPosition(place + glm::vec3(0, 0, offset));
    // Facing the place also sets the direction of the later walk. With an offset of -10 the totem
    // stands 10 south of the place and looks north.
    Host().LookAt(place);
    Fire(TotemPositionUpdated{goal, _map->LocationToMapPosition(goal)});
}

void TotemPieceController::MoveIntoCurrentPosition() {
    // Ends an earlier walk first, so that the new one is measured from the spot where the totem
    // belongs and not from halfway.
    _walk.Complete();
    const glm::vec3 way = Host().Forward() * kWalk;
    // Steps back and walks the same distance forward, so it ends where Place put it: from an
    // offset of -10 it jumps to -30 and returns to -10.
    Host().SetPosition(Host().Position() - way);
    _walk = MoveBy(Host(), way, kWalkSeconds).SetEase(Ease::OutQuad);
}

// Hops as it walks, and breathes in its sleep.
void TotemPieceController::OnUpdate() {
    const float seconds = Loop().clock.delta;
    _steps += seconds;
    // The absolute sine gives hops of up to 0.8, about 0.35 seconds apart.
    const float hop = _walk.Running() ? std::abs(std::sin(float(_steps) * 9)) * 0.8f : 0;
    const float breath = _resting ? 0.04f * std::sin(float(_steps) * 2) : 0;
    _figure->SetLocalPosition({0, 0.95f + hop, 0});
    // Height and width change in opposite directions. Asleep, the height swings between 0.68 and
    // 0.76 while the width swings between 1.04 and 0.96.
    _figure->SetLocalScale({1 + breath, (_resting ? 0.72f : 1) - breath, 1 + breath});
}

Task<> TotemPieceController::RefreshResting(float delay) {
    co_await Seconds(delay);
    _resting = _inventory->Balances().totem() == 0;
    _resting ? _dreams->Play() : _dreams->Stop();
}

void TotemPieceController::Greet() {
    // Taps during a walk or a turn are ignored, so turns can't stack and the figure ends up facing
    // as before.
    if (!_walk.Running() && !AnyTweensOf(_figure.Get())) RotateLocalBy(*_figure, {0, 360, 0}, 0.8f);
}

}  // namespace Orvex
