/*
 * Stands in for an undiscovered place and uncovers it on a tap. Place handles range, redrawing and
 * taps, and calls back for the fog's form, the pin and what entering means. Enter may lead to a
 * tutorial first; otherwise Reveal hands the marker to FogOfWarReveal, which lifts the pin and
 * lowers it again if the place stays undiscovered.
 */
#include "world/objects/places/FogOfWarPoi.h"

#include "app/screens/ScreenSignals.h"
#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Gestures.h"
#include "guide/ModuleSpawner.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "world/WorldSignals.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/effects/JuiceVacuum.h"
#include "world/objects/MapObjects.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/places/BoostsVfxManager.h"
#include "world/objects/places/FogOfWarReveal.h"

namespace Orvex {

using namespace MapModels;

static constexpr float kOutOfSight = 50;

void FogOfWarPoi::OnCreate() {
    _boosts = Host().Create<BoostsVfxManager>();
    Place::OnCreate();
    GreetWhoComes();
    On<InventoryApiUpdatedSignal>([this] {
        // The redraw is forced because unlocking a place out of reach leaves its use at Away, and
        // an ordinary refresh would keep the lock.
        if (_shown != ShowPOI()) RefreshState(true);
    });
}

bool FogOfWarPoi::IsSettlement() const { return _entity->static_object().has_settlement_info(); }

// The old story shows all of them. Otherwise two switches must agree, the game master's feature
// flag and the player's own client feature, with a separate pair for settlements and resource
// centers.
bool FogOfWarPoi::ShowPOI() const {
    if (_quests->Version() == MainQuestVersion::Old) return true;
    using enum ClientFeatureFlags;
    return IsSettlement() ? _gmt->IsFeatureEnabled(FeatureFlags::STRATEGY_MAP_SETTLEMENTS) &&
                                _inventoryManager->IsClientFeatureAvailable(MAP_VIEW_SETTLEMENTS)
                          : _gmt->IsFeatureEnabled(FeatureFlags::STRATEGY_MAP_RESOURCE_CENTERS) &&
                                _inventoryManager->IsClientFeatureAvailable(MAP_VIEW_RESOURCE_CENTERS);
}

Place::Form FogOfWarPoi::GetForm() {
    constexpr uint32_t kMist = 0xB9CBD6;
    return {.tile = _look->Model(&Tile, kMist, kPlaceRadius), .body = _look->Model(&Fog)};
}

void FogOfWarPoi::OnShown() {
    _shown = ShowPOI();
    _pin = _look->Put(Body(), _shown ? _look->Model(&Pin, IsSettlement()) : _look->Model(&Lock), State());
    _pin->SetLocalPosition({0, State() == Use::Now ? 1.5f : -0.5f, 0});
    if (State() == Use::Now) _pin->Create<JuiceVacuum>(5).Host().SetLocalPosition({0, 4, 0});
}

void FogOfWarPoi::OnEntityUpdated() { _boosts->Show(*_entity); }

// True means that fog now stands at the anchor and the place itself is not to be put there.
bool FogOfWarPoi::Covers(Node& anchor, const Orvex::MapEntity& entity) {
    if (anchor.Scope().Get<MapObjects>().HasPlayerDiscoveredPoi(*entity)) return false;
    anchor.Create<FogOfWarPoi>(entity);
    return true;
}

// In reach it spins; else it shows one of its two faces to the player.
void FogOfWarPoi::OnUpdate() {
    Place::OnUpdate();
    constexpr float kSpinDegrees = 10, kTurnsASecond = 4;
    const float seconds = Loop().clock.delta;
    if (InRange()) {
        _yaw += kSpinDegrees * seconds;
    } else {
        const glm::vec3 way = _player->Host().Position() - Host().Position();
        // The remainder by 180 picks the nearer face. With the player at 170 degrees and the pin
        // at 0 it is -10, so the pin turns back by 10 and shows its other side.
        const float off = std::remainder(glm::degrees(std::atan2(way.x, way.z)) - _yaw, 180.f);
        if (std::abs(off) < 0.5f) return;
        // The cap at 1 keeps a frame longer than a quarter second from turning the pin past the
        // player.
        _yaw += off * std::min(1.f, kTurnsASecond * seconds);
    }
    if (_pin) _pin->SetLocalRotation(FromEuler({0, _yaw, 0}));
}

Task<> FogOfWarPoi::LiftPin() {
    co_await MoveLocal(*_pin, {0, kOutOfSight, 0}, 1);
    Body().SetActive(false);
}
// The forced redraw builds a new body and pin, which replace the lifted pin and the body that
// LiftPin switched off.
void FogOfWarPoi::LowerPin() { RefreshState(true); }

void FogOfWarPoi::Enter() {
    if (!IsSettlement() && _quests->CanTutorialStepStart(MainTutorialSteps::RESOURCE_CENTER)) {
        // With the step disabled, the next tap gets past this branch.
        _quests->DisableTutorialStep(MainTutorialSteps::RESOURCE_CENTER);  // once is enough
        return Fire(OpenScreenSignal{kResourceCenterTutorial});
    }
    // The signal is sent only if somebody listens; otherwise the tap would come to nothing, so it
    // reveals right away.
    if (IsFirstCenter() && IsHeard<FogTutorialDue>(*this)) return Fire(FogTutorialDue{*this});
    Reveal();
}
void FogOfWarPoi::Reveal() {
    // A second call during a running reveal does nothing, so one marker never asks twice at once.
    if (!_revealing.Running()) _revealing = _reveal->Run(_entity, *this);
}

Task<> FogOfWarPoi::Introduce() {
    const Flow words = _modules->Dialogue("Something hides in the fog over there. Tap it!",
                                          ModuleSpawner::Display::WaitForInput);
    // The hand is held in a local, so it stays for as long as the wait for the tap.
    const TutorialHand hand = _modules->Hand(Host());
    co_await Next(Host().Get<TapGesture>()->Tapped);
}

bool FogOfWarPoi::IsFirstCenter() const {
    return !IsSettlement() && _quests->CanTutorialStepStart(kFirstHarvest, MainQuestVersion::Old);
}
bool FogOfWarPoi::NeedsHand() { return IsFirstCenter() && InRange() && !_revealing.Running(); }

void FogOfWarPoi::OnAsked(bool opened) {
    if (opened)
        Fire(FogOfWarPOIOpened{Host()});
    else
        Fire(FogOfWarPOIClosed{});
}

}  // namespace Orvex
