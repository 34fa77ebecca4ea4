/*
 * Watches from one tile whether the player is near enough to gather it, and turns it full again
 * later. OnCreate asks the harvester which face to show. From then on OnUpdate does one of two
 * checks, chosen by _harvested: wait for the tile to be poppable again, or measure the distance
 * and call Collect, which ends in Turn. Taps go a way of their own and change neither _harvested
 * nor the harvester.
 */
#include "world/parkplay/ParkPlayTile.h"

#include <numbers>

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Euler.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Gestures.h"
#include "guide/QuestChainController.h"
#include "guide/Tutorial.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/data/Layers.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryManager.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/looks/MapLook.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/WorldRewards.h"
#include "world/parkplay/ParkHarvester.h"
#include "world/safety/Governor.h"
#include "world/scene/HideWhenPOIOpens.h"

namespace Orvex {

using namespace MapModels;

void ParkPlayTile::OnCreate() {
    Host().SetLayer(Layers::ParkPlay);
    // The box is one unit high and centred half a unit up, so it stands on the node's origin
    // instead of sinking halfway below it.
    Host().Add<Collider>().SetBox({kParkTileRadius * 1.6f, 1, kParkTileRadius * 1.6f}, {0, 0.5f, 0});
    Host().Add<TapGesture>().Tapped.Add(*this, &ParkPlayTile::OnTapped);
    _harvested = !_harvester.IsPoppable(_settings.id);
    ShowFace(_harvested);
}

// Replaces the model by a new node, so position and rotation set on the old face are lost. Turn
// therefore sets both again after each change of face.
void ParkPlayTile::ShowFace(bool harvested) {
    if (_face) _face->DestroyNow();
    // What grows in a garden shows when it is gathered.
    const auto resource = _settings.isPersonal ? Resource::UNSET_RESOURCE : _settings.resource;
    _face = _look->Put(
        Host(), harvested ? _look->Model(&HarvestedParkTile) : _look->Model(&ParkTile, resource), Use::Now);
    _face->Get<MeshRenderer>()->castsShadow = false;
    _face->SetLocalRotation(Front());
}

// The side that is next to the player.
glm::quat ParkPlayTile::Front() const {
    // Points from the player to the tile, in the tile's own frame. The angle is rounded to steps
    // of 60 degrees so that the hexagon keeps its outline: 75 becomes 60, and 100 becomes 120.
    const glm::vec3 way = glm::inverse(Host().Rotation()) * (Host().Position() - _player->CheapGetPosition());
    return FromEuler({0, 60 * std::round(glm::degrees(std::atan2(way.x, way.z)) / 60), 0});
}

void ParkPlayTile::OnUpdate() {
    if (Loop().clock.gameTime < _nextCheck) return;
    // The random pause spreads the checks of many tiles over different frames.
    _nextCheck = Loop().clock.gameTime + OrvRandom::Range(0.2f, 0.5f);
    if (_harvested) {
        if (_harvester.IsPoppable(_settings.id)) ShowFace(_harvested = false);
        return;
    }
    // Height is dropped: only the distance along the ground counts.
    const glm::vec3 way = (_player->CheapGetPosition() - Host().Position()) * glm::vec3(1, 0, 1);
    const bool boosted = _inventoryManager->IsBoostActive(Modifier::PARK_HARVEST);
    constexpr float kReach = kParkTileRadius * 1.4f;
    const float sqrReach = kReach * kReach * (boosted ? _gmt->ParkHarvestRadiusMultiplier() : 1);
    if (glm::dot(way, way) < sqrReach && !_sight->Holds(kTotemMode | kPlacing)) Collect();
}

// The lesson that the player hasn't had yet, if any.
const char* ParkPlayTile::Lesson() const {
    const char* step = _quests->Version() == MainQuestVersion::Old
                           ? "PARK_PLAY"
                           : MainTutorialSteps::PUBLIC_PARK_GARDEN_TUTORIAL;
    return _settings.isPersonal || _inventoryManager->IsTutorialStepCompleted(step) ? nullptr : step;
}

void ParkPlayTile::Collect() {
    const char* lesson = Lesson();
    // While somebody listens for the lesson, nothing is gathered. _harvested stays false, so a
    // later check tries again. With no listener the tile is gathered as usual, and the step is
    // completed further down.
    if (lesson && IsHeard<ParkTutorialDue>(*this)) {
        if (!Tutorial::IsRunning() && _screens->CurrentScreenId() == kWorldView)
            Fire(ParkTutorialDue{Host()});
        return;
    }
    // The tile stays full here, so the signal comes again at each check while the player remains
    // within reach.
    if (_inventoryManager->ResourceCardsFull() || _governor->Overspeed1()) return Fire(TileNotCollected{});
    _harvester.AddToPopped(_settings.id, _settings.region, _settings.resource);
    _harvested = true;
    if (lesson) _quests->CompleteTutorialStep(lesson);
    const bool boosted = _inventoryManager->IsBoostActive(Modifier::PARK_HARVEST);
    Turn(boosted);
    _rewards->Fly(Host().Position(), _harvester.RewardsOfTile(_settings.resource));
    _sound->PlaySfx("pw_hex_tile_flip");
    // Once for each tile component. The flag is set even when vibration is switched off, so
    // switching it on later brings none for this tile.
    if (!std::exchange(_hasVibrated, true) && _stored->GetInt("Vibration", 1) == 1) _device->Vibrate();
    if (boosted) Fire(BoostActivitySignal{Modifier::PARK_HARVEST, 3, 1});
    _telemetry->RecordFirst<FirstParkPlayTelemetryProto>();
}

// Away from the player, half a turn; the other side is empty. With the boost once more around, higher, and
// below a rainbow.
void ParkPlayTile::Turn(bool boosted) {
    const float degrees = boosted ? 540 : 180, jump = boosted ? 10 : 5;
    _turn = Animate(*this, boosted ? 1.5f : 0.7f,
                    [this, degrees, jump, front = Front(), shown = 0](float t) mutable {
                        // The side changes when the tile stands on edge: at 90 degrees, then 270
                        // and 450 with the boost. Odd sides are the harvested face. Taking 180 off
                        // for each side brings a new face in at -90 and lets it end flat: 540 - 3
                        // * 180 = 0.
                        const float turned = degrees * t;
                        const int side = int((turned + 90) / 180);
                        if (std::exchange(shown, side) != side) ShowFace(side % 2);
                        _face->SetLocalPosition({0, jump * std::sin(t * std::numbers::pi_v<float>), 0});
                        _face->SetLocalRotation(front * FromEuler({turned - 180 * float(side), 0, 0}));
                    });
    if (boosted) ShowRainbow();
}

// Turn doesn't wait for this. The bow takes 0.25 + 0.8 + 0.25 = 1.3 seconds and so is gone before
// the boosted turn of 1.5 seconds ends.
Task<> ParkPlayTile::ShowRainbow() {
    const Ref<Node> bow = _look->Put(Host(), _look->Model(&Rainbow), Use::Now);
    bow->SetLocalPosition({0, 2, 0});
    bow->SetLocalScale(glm::vec3(0.01f));
    co_await Scale(*bow, glm::vec3(0.8f), 0.25f).SetEase(Ease::OutBack);
    co_await Seconds(0.8);
    co_await Scale(*bow, glm::vec3(0.01f), 0.25f);
    bow->Destroy();
}

// A tap never collects: tiles are for those who walk.
void ParkPlayTile::OnTapped() {
    // A punch would pull at the same position and rotation that the turn sets in each frame.
    if (_turn.Running() || AnyTweensOf(_face.Get())) return;
    if (_harvested)
        PunchRotation(*_face, {5, 0, 0}, 2, 4);
    else
        PunchPosition(*_face, {0, 1.5f, 0}, 1, 3);
    if (_inventoryManager->ResourceCardsFull() || _governor->Overspeed1()) Fire(TileNotCollected{});
}

}  // namespace Orvex
