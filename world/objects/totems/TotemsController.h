#pragma once

#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"
#include "world/WorldSignals.h"

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class InventoryApi;
class InventoryManager;
class Map;
class MapObjects;
class OrvexTelemetry;
class PlayerInventoryUpdate;
class QuestChainController;
class ScreenHistoryManager;
class SoundManager;
class TotemLoadingUi;
class TotemPieceController;
class WorldTargetController;

// The player's totem, a piece that goes to far places for tokens. In totem mode the player looks from where
// it stands, and acts through it.
class TotemsController : public BasePlatformApi {
public:
    // Null until the player has one.
    TotemPieceController* MainTotemPieceController() const { return _piece.Get(); }
    bool IsTotemModeActivated() const { return _isActive; }
    bool IsLoading() const { return bool(_loading); }  // behind the curtain between the modes
    bool IsPlacingTotem() const { return _placement.InProgress(); }
    bool CanSwitchToTotemMode() const;
    bool IsTotemFeatureAvailable() const;
    bool IsTotemTutorialCompleteAndReady() const;
    // The player may have one, but doesn't know of it.
    bool IsIntroductionDue() const;
    // The player knows of totems, but hasn't visited anything with one.
    bool IsFirstVisitDue() const;

    // --- Whose eyes the player looks through. False if that can't be now.
    bool ActivateTotemMode();
    // The open screen stays; the world of the totem is behind it.
    bool SilentActivateTotemMode();
    void DeactivateTotemMode();
    // The other one, behind a curtain; true once the player is there.
    Task<bool> SmartSwitchTotemMode();

    // --- What the totem does. Places are named by their ids.
    // Sends it there, and the player's eyes after it; then the place opens as if it had been tapped. While it
    // is under way, others get the same answer.
    ResponseTo<Method::PLACE_TOTEM> PlaceTotem(const std::string& poiId) { return Send(poiId, false); }
    // The player stays where they are.
    ResponseTo<Method::PLACE_TOTEM> SilentPlaceTotem(const std::string& poiId) { return Send(poiId, true); }
    ResponseTo<Method::PLACE_TOTEM> SilentPlaceTotemNextToPlayer() { return Send("", true); }
    ResponseTo<Method::ACCESS_SETTLEMENT> AccessSettlement(const std::string& poiId);
    // A place that it may act at: nothing is asked or paid any more.
    void Enter(const Rpc::Entity& place);
    void RecordTap(const Rpc::Entity& place, bool entered = false) const;
    ResponseTo<Method::RETURN_TOTEM> ReturnTotem();
    // For whoever has none yet.
    Task<> GrantTotemTokenAndPlace();

    // It has been there a short while ago and may act again for nothing.
    bool InsideGracePeriod(const std::string& poiId, bool isSettlement) const;
    // The player could go there on foot.
    bool InRangeOfEntity(std::string_view entityId) const;

    void OnCreate() override;

private:
    ResponseTo<Method::PLACE_TOTEM> Send(const std::string& poiId, bool silent);
    Task<> Arrive(std::string poiId, bool silent);
    Task<> LoadMainPiece();
    void Place(const Rpc::TotemMapObjectEntity& totem, float offset);
    bool LookThroughTotem();
    Task<> EndSnooze();
    Ref<TotemLoadingUi> ShowTotemLoadingScreen(std::string text = "");

    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<QuestChainController> _quests;
    Inject<OrvexTelemetry> _telemetry;
    Inject<ScreenHistoryManager> _screens;
    Inject<SoundManager> _sound;
    Inject<Map> _map;
    Inject<MapObjects> _mapObjects;
    Inject<WorldTargetController> _targets;
    ResponseTo<Method::PLACE_TOTEM> _placement;
    Ref<TotemPieceController> _piece;
    Ref<TotemLoadingUi> _loading;
    Task<> _lookup;
    bool _isActive = false;
};

}  // namespace Orvex
