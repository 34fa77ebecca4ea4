/*
 * Keeps the player's one totem piece and the switch between the player's view and the totem's. The
 * piece comes from a lookup at start or from a placement: Send makes the call and Arrive waits for
 * its reply, moves the piece and may then enter totem mode. Both ways into the mode pass through
 * LookThroughTotem, which guards _isActive, and DeactivateTotemMode undoes them. Long waits lie
 * between these steps, so state is read again after them.
 */
#include "world/objects/totems/TotemsController.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Log.h"
#include "guide/QuestChainController.h"
#include "guide/Tutorial.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/WorldSignals.h"
#include "world/camera/WorldTargetController.h"
#include "world/objects/MapObjects.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/PoiTapDebounce.h"
#include "world/objects/totems/TotemLoadingUi.h"
#include "world/objects/totems/TotemPieceController.h"
#include "world/scene/Map.h"

namespace Orvex {

static constexpr char kIntroduction[] = "TOTEMS_INTRO";

// In units of the scene, to the south of the place that it was sent to.
static constexpr float kBeside = -10, kCloser = -6;

void TotemsController::OnCreate() {
    On<InventoryApiUpdatedSignal>([this] {
        // Inventory updates repeat the lookup while there is no piece, which covers an id that
        // arrives late or a call that failed. The Running test keeps it to one lookup at a time.
        if (!_piece && !_lookup.Running()) _lookup = LoadMainPiece();
    });
    _lookup = LoadMainPiece();
}

Task<> TotemsController::LoadMainPiece() {
    const std::string id = _inventory->Held().Get<Inventory::PersonalTotemProto>().totem_id();
    // Without a totem id there is nothing to ask the server for.
    if (id.empty()) co_return;
    const auto reply =
        Call<Method::GET_TOTEM>([&](auto& request) { request.set_totem_id(id); },
                                {.IgnoreErrorMessage = Expected(Totem::GetTotemResponseProto::NOT_FOUND)});
    co_await reply;
    // The piece is tested again because a placement may have created it during the call, and this
    // reply would then move it back to an older place.
    if (reply.Success() && reply->has_totem() && !_piece) Place(reply->totem(), kBeside);
}

void TotemsController::Place(const Rpc::TotemMapObjectEntity& totem, float offset) {
    // Later placements move the same piece, so the camera target and other references to it stay
    // valid.
    if (!_piece) _piece = _mapObjects->Host().Create<TotemPieceController>();
    _piece->Place(totem, offset);
}

bool TotemsController::CanSwitchToTotemMode() const {
    return _piece && _map->HasInitializedViewpoint() && !Tutorial::IsRunning();
}
bool TotemsController::IsTotemFeatureAvailable() const {
    return _gmt->IsFeatureEnabled(FeatureFlags::TOTEMS_FEATURE) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_TOTEMS);
}
bool TotemsController::IsTotemTutorialCompleteAndReady() const {
    return _inventoryManager->CanShowTotem() && _inventoryManager->IsTutorialStepCompleted(kIntroduction);
}
bool TotemsController::IsIntroductionDue() const {
    // The TOTEM step divides this from IsFirstVisitDue: until it is completed the introduction is
    // due, and afterwards the first visit, up to the step that Enter reports.
    return IsTotemFeatureAvailable() && _quests->Version() == MainQuestVersion::V3 &&
           !_inventoryManager->IsTutorialStepCompleted(MainTutorialSteps::TOTEM) && !Tutorial::IsRunning();
}

bool TotemsController::IsFirstVisitDue() const {
    return _quests->Version() == MainQuestVersion::V3 &&
           _inventoryManager->IsTutorialStepCompleted(MainTutorialSteps::TOTEM) &&
           !_inventoryManager->IsTutorialStepCompleted(MainTutorialSteps::TOTEM_MAP_DISCOVER);
}

// --- Modes

bool TotemsController::LookThroughTotem() {
    if (_isActive || !CanSwitchToTotemMode()) return false;
    // Set before the signal goes out, so a handler that calls back in here gets false instead of
    // entering twice.
    _isActive = true;
    Fire(MapViewModeChanged{MapViewMode::TotemView});
    _targets->ActivateTarget(_piece.Get());
    return true;
}

bool TotemsController::ActivateTotemMode() {
    if (!LookThroughTotem()) return false;
    ShowTotemLoadingScreen();
    Fire(OpenScreenSignal{kTotemWorld});
    Fire(TotemModeActivated{});
    Fire(SnoozeBegin{});
    _sound->PlaySfx("ui_totem_player_switch");
    if (!_inventoryManager->IsTutorialStepCompleted(kIntroduction)) {
        // A listener takes over the tutorial and its steps. With nobody listening, both steps are
        // reported as completed here, or they would stay open.
        if (IsHeard<TotemTutorialDue>(*this))
            Fire(TotemTutorialDue{});
        else
            for (const char* step : {kIntroduction, MainTutorialSteps::TOTEM})
                _inventoryApi->AddPlayerCompletedTutorialStep(step);
    }
    return true;
}

bool TotemsController::SilentActivateTotemMode() {
    if (!LookThroughTotem()) return false;
    // Unlike ActivateTotemMode, this puts the screen in without a curtain, sound or tutorial, and
    // leaves it alone if it is already open.
    if (!_screens->IsOpen(kTotemWorld)) Fire(InsertScreenSignal{kTotemWorld, kWorldView});
    Fire(TotemModeActivated{});
    Fire(SnoozeBegin{});
    return true;
}

void TotemsController::DeactivateTotemMode() {
    // Clears the flag and tests its old value at once, so a second call, such as a repeated back
    // key, does nothing.
    if (!std::exchange(_isActive, false)) return;
    ShowTotemLoadingScreen();
    Fire(MapViewModeChanged{MapViewMode::FollowPlayer});
    Fire(CloseScreenSignal{kTotemWorld});
    Fire(TotemModeDeactivated{});
    _sound->PlaySfx("ui_totem_player_switch");
    _targets->ResetTarget();
    EndSnooze();
}

Task<> TotemsController::EndSnooze() {
    co_await Seconds(3);
    // The player may be back in totem mode by now: leaving at 0 seconds and returning at 2 means
    // that no SnoozeEnd is fired at 3.
    if (!_isActive) Fire(SnoozeEnd{});
}

Task<bool> TotemsController::SmartSwitchTotemMode() {
    // Created before the switch so that its text wins: the call inside the switch finds this
    // curtain and keeps it.
    const Ref<TotemLoadingUi> curtain = ShowTotemLoadingScreen(
        _isActive ? "Switching to Player mode. Please wait..." : "Switching to Totem mode. Please wait...");
    const bool before = _isActive;
    before ? DeactivateTotemMode() : void(ActivateTotemMode());
    co_await Seconds(TotemLoadingUi::kSeconds);
    // True if the mode really changed. Without a piece, for example, activation is refused and the
    // result is false.
    co_return before != _isActive;
}

Ref<TotemLoadingUi> TotemsController::ShowTotemLoadingScreen(std::string text) {
    // An existing curtain is handed back as it is, and the text passed in is then dropped.
    if (!_loading) {
        _loading = _mapObjects->Host().Create<TotemLoadingUi>();
        if (!text.empty()) _loading->SetText(text);
    }
    return _loading;
}

// --- Deeds

ResponseTo<Method::PLACE_TOTEM> TotemsController::Send(const std::string& poiId, bool silent) {
    // While a placement is under way, callers share its response, and their own poiId and silent
    // have no effect.
    if (!IsPlacingTotem()) {
        _placement = Call<Method::PLACE_TOTEM>([&](auto& request) { request.set_poi_id(poiId); },
                                               {.RetryDelayMs = RpcManager::NoRetry});
        Arrive(poiId, silent);
    }
    return _placement;
}

Task<> TotemsController::Arrive(std::string poiId, bool silent) {
    // A later Send can replace _placement while this task waits, so it holds on to its own reply.
    const auto reply = _placement;
    co_await reply;
    if (!reply.Success() && !reply.ResultName().empty()) co_return;  // refused: nothing was taken
    co_await _deals->Follow(reply);
    // A successful reply may come without a totem. The existing piece then walks in again where it
    // stands, and without either there is nothing to move.
    if (!reply.Success() || !(reply->has_totem() || _piece)) co_return;
    // A silent placement with a piece already on the map stands 6 units from the place; other
    // placements stand 10 away.
    if (reply->has_totem()) Place(reply->totem(), silent && _piece ? kCloser : kBeside);
    _piece->MoveIntoCurrentPosition();
    _sound->PlaySfx("ui_send_totem_button");
    if (_isActive) Fire(MapViewModeChanged{MapViewMode::TotemView});
    if (silent) co_return;
    // Whatever the player has opened meanwhile comes first.
    co_await Until([this] { return _isActive || _screens->CurrentScreenId() == kWorldView; });
    // In totem mode already, a curtain is enough. Otherwise activation brings its own, and does
    // nothing if the mode can't be entered.
    if (_isActive)
        ShowTotemLoadingScreen();
    else
        ActivateTotemMode();
    // As long as the walk that was started above, so that is over before the tap is requested. The
    // player may have left the totem's screen by then, hence the test after it.
    co_await Seconds(3.5);
    if (!poiId.empty() && _screens->CurrentScreenId() == kTotemWorld) Fire(RequestPoiTap{poiId});
}

ResponseTo<Method::ACCESS_SETTLEMENT> TotemsController::AccessSettlement(const std::string& poiId) {
    return Call<Method::ACCESS_SETTLEMENT>([&](auto& request) { request.set_poi_id(poiId); },
                                           {.RetryDelayMs = RpcManager::NoRetry});
}

void TotemsController::RecordTap(const Rpc::Entity& place, bool entered) const {
    // The id is tested first, so the personal settlement counts as HomeTown whatever else its data
    // holds.
    const auto type = place.id() == kPersonalSettlement                  ? TotemTappedType::HomeTown
                      : place.static_object().has_resource_center_info() ? TotemTappedType::ResourceCenter
                                                                         : TotemTappedType::Settlement;
    const auto fill = [&](auto& event) { event.set_totem_tapped_type(type); };
    entered ? _telemetry->Record<TotemEnteredPoiTelemetryProto>(fill)
            : _telemetry->Record<TotemTappedPoiTelemetryProto>(fill);
}

void TotemsController::Enter(const Rpc::Entity& place) {
    RecordTap(place, true);
    _inventoryApi->AddPlayerCompletedTutorialStep(MainTutorialSteps::TOTEM_MAP_DISCOVER);
    // The place may be gone from the map. The tap and the tutorial step are recorded even so.
    if (IPoiEnterable* found = _mapObjects->FindEnterable(place.id())) found->UseTotem();
}

ResponseTo<Method::RETURN_TOTEM> TotemsController::ReturnTotem() {
    return Call<Method::RETURN_TOTEM>({.RetryDelayMs = RpcManager::NoRetry});
}

Task<> TotemsController::GrantTotemTokenAndPlace() {
    const Ref<TotemLoadingUi> curtain = ShowTotemLoadingScreen();
    // The curtain would begin to fade after half a second, while the calls below can take longer.
    // From here on it stays until Hide is called.
    curtain->Stay();
    const auto loot = _inventoryApi->GrantTutorialLoot(Known::Loot.FirstTotemsOnTheMap);
    co_await loot;
    const bool hadIt = loot->result() == Rpc::GrantTutorialLootResponseProto::LOOT_ALREADY_GRANTED;
    // Loot granted earlier doesn't rule out placing: if the totem can't be shown yet, it is placed
    // now. Loot granted before and a totem that can be shown mean there is nothing left to do.
    if (loot.Success() && !(hadIt && _inventoryManager->CanShowTotem())) {
        co_await _deals->Follow(SilentPlaceTotemNextToPlayer());
    }
    // Outside the branch above, because a failed grant must lift the curtain too. It may have been
    // destroyed during the waits, so it is tested first.
    if (curtain) curtain->Hide();
    // A link or a message may have led the player elsewhere.
    if (_screens->CurrentScreenId() == kWorldView) ActivateTotemMode();
    if (loot.Success()) Fire(RewardsCollectedSignal{loot->rewards()});
}

bool TotemsController::InsideGracePeriod(const std::string& poiId, bool isSettlement) const {
    return IsInTotemGrace(_inventory->Held().Get<Inventory::PersonalTotemProto>(), poiId, isSettlement,
                          _gmt->TotemProperties().totem_harvest_grace_period(), Utils::Epoch::CurrentLong());
}

bool TotemsController::InRangeOfEntity(std::string_view entityId) const {
    const IPoiEnterable* place = _mapObjects->FindEnterable(entityId);
    // An id without an enterable place on the map counts as out of range.
    return place && place->InPlayerRange();
}

}  // namespace Orvex
