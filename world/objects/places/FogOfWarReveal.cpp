#include "world/objects/places/FogOfWarReveal.h"

#include "app/screens/ScreenSignals.h"
#include "guide/TutorialSteps.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/camera/CameraFocus.h"
#include "world/effects/Celebrations.h"
#include "world/hud/BottomLockupController.h"
#include "world/objects/MapObjects.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/places/FogOfWarPoi.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

using Reply = Rpc::UncoverPoiResponseProto;

static constexpr char kScreen[] = "FogOfWarDiscovered";
static constexpr double kLeastSeconds = 3;

Task<> FogOfWarReveal::Run(MapEntity entity, Ref<FogOfWarPoi> marker) {
    const double began = Loop().clock.gameTime;
    const bool isSettlement = entity->static_object().has_settlement_info();
    const glm::vec3 place = marker->Host().Position();
    Fire(EnterFogOfWarPOI{});
    Fire(OpenScreenSignal{.Screen = kScreen, .With = entity});
    _sound->PlaySfx("wm_resource_discovered");

    // Through the totem a settlement may have been uncovered already.
    ResponseTo<Method::UNCOVER_POI> reply{Reply()};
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
    if (!_mapObjects->HasPlayerDiscoveredPoi(*entity)) {
        if (marker) marker->LowerPin();
        orbit.Stop();
        Fire(CloseScreenSignal{kScreen});
        _camera->FogOfWarRevealComplete();
        co_return;
    }
    CountFirst(isSettlement);
    co_await _mapObjects->Show(entity);  // with the new inventory no longer under fog
    co_await MapObjects::Drop(_mapObjects->Find(entity->id()));
    while (Loop().clock.gameTime < began + kLeastSeconds || rewards.Running()) co_await NextFrame();
    orbit.Stop();
    Fire(CloseScreenSignal{kScreen});
    if (isSettlement) Fire(GPSOutOfRangeSignal{entity});  // its own screen tells its name
    _camera->FogOfWarRevealComplete();
    co_await NextFrame();

    const bool lost = reply->result() == Reply::SUCCESS_INVENTORY_FULL && !_totems->IsTotemModeActivated();
    if (IPoiEnterable* found = _mapObjects->FindEnterable(entity->id()); found && !(isSettlement && lost))
        _totems->IsTotemModeActivated() ? found->UseTotem() : found->EnterPoi();
    if (lost) Scope().Get<BottomLockupController>().ShowLostRewards(1.2f);
    Fire(FogOfWarPOIDiscovered{});
    _skipButton->StopSkipping();
}

Task<> FogOfWarReveal::Orbit() {
    constexpr float kDegreesASecond = 10;
    for (;; co_await NextFrame()) _orbit->SetXDeg(_orbit->XDeg() + kDegreesASecond * Loop().clock.delta);
}

void FogOfWarReveal::CountFirst(bool isSettlement) {
    isSettlement ? _telemetry->RecordFirst<DiscoverFirstSettlementTelemetryProto>()
                 : _telemetry->RecordFirst<DiscoverFirstResourceTelemetryProto>();
}

}  // namespace Orvex
