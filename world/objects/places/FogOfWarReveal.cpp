/*
 * Runs the uncovering of a place from the tap to its entry. Run opens the discovery screen, sends
 * the request, lifts the marker's pin and then waits for the reply. If the place is still
 * undiscovered, the marker, screen, banner and camera are put back; if not, the real place drops
 * in and is entered. Both ways out stop the orbit, close the screen and release the camera, and a
 * new way out would have to do the same.
 */
#include "world/objects/places/FogOfWarReveal.h"

#include "guide/QuestChainController.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/effects/Celebrations.h"
#include "world/objects/MapObjects.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/places/FogOfWarPoi.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

using Reply = Rpc::UncoverPoiResponseProto;

// Counted from the start of Run: if everything is done after 2 seconds, the screen still stays for
// one more.
static constexpr double kLeastSeconds = 3;

Task<> FogOfWarReveal::Run(MapEntity entity, Ref<FogOfWarPoi> marker) {
    const double began = Loop().clock.gameTime;
    const bool isSettlement = entity->static_object().has_settlement_info();
    // Copied now because the rewards need it later, when the marker may be gone.
    const glm::vec3 place = marker->Host().Position();
    Fire(EnterFogOfWarPOI{});
    Fire(kFogOfWarDiscovered.With(entity));
    _sound->PlaySfx("wm_resource_discovered");

    // Through the totem a settlement may have been uncovered already.
    ResponseTo<Method::UNCOVER_POI> reply{Reply()};
    // A settlement that is already discovered sends no request and goes on with the empty reply.
    if (!isSettlement || !_mapObjects->HasPlayerDiscoveredPoi(*entity))
        reply = _harvestApi->UncoverPoi(entity->id(), _totems->IsTotemModeActivated());
    _camera->FogOfWarRevealed(marker->Host(), isSettlement);
    Task<> orbit = Orbit();
    Play(*_effects, JuiceVFX{.at = place});
    const Task<> lift = marker->LiftPin();
    while (lift.Running()) co_await NextFrame();  // it ends with the marker
    co_await reply;
    Task<> rewards = reply->has_rewards() ? _rewards->Fly(place, reply->rewards()) : Task<>();
    co_await _deals->Follow(reply);
    // What counts is whether the player has the place now, not the result in the reply. So a
    // failed request ends here, while a settlement known beforehand passes with its empty reply.
    if (!_mapObjects->HasPlayerDiscoveredPoi(*entity)) {
        // The marker may have been destroyed during the waits above.
        if (marker) marker->LowerPin();
        orbit.Stop();
        Fire(CloseScreenSignal{kFogOfWarDiscovered});
        Fire(GPSOutOfRangeSignal{entity});  // with which its banner leaves
        _camera->FogOfWarRevealComplete();
        co_return;
    }
    _sound->PlaySfx("wm_resource_discovered");
    if (!isSettlement)
        _telemetry->RecordFirst<DiscoverFirstResourceTelemetryProto>();
    else if (_quests->CanTutorialStepStart(kFirstTimeStep<DiscoverFirstSettlementTelemetryProto>,
                                           MainQuestVersion::Old))
        _telemetry->RecordFirst<DiscoverFirstSettlementTelemetryProto>();
    co_await _mapObjects->Show(entity);  // with the new inventory no longer under fog
    co_await MapObjects::Drop(_mapObjects->Find(entity->id()));
    while (Loop().clock.gameTime < began + kLeastSeconds || rewards.Running()) co_await NextFrame();
    orbit.Stop();
    Fire(CloseScreenSignal{kFogOfWarDiscovered});
    if (isSettlement) Fire(GPSOutOfRangeSignal{entity});  // its own screen tells its name
    _camera->FogOfWarRevealComplete();
    co_await NextFrame();

    // A full inventory leaves rewards behind, but not in totem mode.
    bool lost = reply->result() == Reply::SUCCESS_INVENTORY_FULL && !_totems->IsTotemModeActivated();
    // On the older story's way into the first settlement nobody is held up by that.
    if (lost && isSettlement && _quests->CanTutorialStepStart("SETTLEMENT_INTRO2", MainQuestVersion::Old)) {
        // The rewards that don't fit are given up and the inventory is fetched anew, after which
        // the settlement can be entered as usual.
        co_await _inventoryApi->CollectForfeitingRewards(true);
        co_await _inventory->RequestInventoryAndPoiCollection(true);
        lost = false;
    }
    // Left rewards keep the player out of a settlement but not out of a resource center. The place
    // is looked up by id, and if none is found, nothing is entered.
    if (IPoiEnterable* found = _mapObjects->FindEnterable(entity->id()); found && !(isSettlement && lost))
        _totems->IsTotemModeActivated() ? found->UseTotem() : found->EnterPoi();
    if (lost) Fire(RewardsLeftBehind{});
    Fire(FogOfWarPOIDiscovered{});
    _skipButton->StopSkipping();
}

// It never ends by itself, so Run has to stop it.
Task<> FogOfWarReveal::Orbit() {
    constexpr float kDegreesASecond = 10;
    for (;; co_await NextFrame()) _orbit->SetXDeg(_orbit->XDeg() + kDegreesASecond * Loop().clock.delta);
}

}  // namespace Orvex
