#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UrlImageLoader.h"
#include "guide/ModuleSpawner.h"
#include "world/hud/GoldButton.h"
#include "world/objects/NearbyMapObject.h"

namespace Orvex {

class FabledHarvests;
class GameMasterTemplateUpdate;
class InventoryManager;
class MapObjects;
class PingApi;
class RegionMapApi;

// The player has been shown how to get to a settlement that was found.
inline constexpr const char* kWayToSettlementKnown[] = {"STRATEGY_FIND_COMMUNITY_SETTLEMENT_SHOW_LIST",
                                                        "STRATEGY_FIND_COMMUNITY_SETTLEMENT_FINISH"};

// One settlement: where it is, and the ways there.
class SettlementNavigationListing : public Component {
public:
    // It can be looked at as long as it is on the map.
    void Show(const NearbyMapObject& settlement, bool isOnMap, bool canSendTotem);
    // "1.23km"
    static std::string DistanceText(double metres);
    // Without markup; the coordinates where there is no address that can be read.
    static std::string AddressText(std::string_view address, const LatLng& place);

    Slot<Button> mainButton{this, "mainButton"}, gotoButton{this, "gotoButton"},
        totemButton{this, "totemButton"};

private:
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<Label> _title{this, "title"}, _address{this, "address"}, _distance{this, "distance"};
    Slot<Picture> _fabledHarvest{this, "fabledHarvest"};
};

// The settlements around the player, the nearest first; all of them, or those with a Fabled Harvest.
class SettlementNavigationPanel : public ScreenFor<bool> {
public:
    void OnCreate() override;
    void OnOpen(const bool& onlyFabled) override;
    void OnReturn() override {}

private:
    static constexpr size_t kMost = 10;

    Task<> Load();
    void RefreshItems();
    Task<> ProcessSettlements();
    Task<> Describe(std::string id);
    void ShowListings();
    void LookAt(const std::string& id);

    bool WantsTotemHint() const;
    void GuideToTotem();

    Slot<ScrollView> _scroll{this, "scroll"};
    Slot<ListSection> _listings{this, "listings"};
    Slot<ToggleGroup> _filters{this, "filters"};
    Slot<Element> _empty{this, "empty"};
    Slot<Toggle> _allToggle{this, "allToggle"}, _fabledToggle{this, "fabledToggle"};
    Slot<Label> _none{this, "none"}, _searching{this, "searching"};
    Slot<Button> _backButton{this, "backButton"};
    Slot<OpenMapButton> _mapButton{this, "mapButton"};
    Inject<FabledHarvests> _fabledHarvests;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _mapObjects;
    Inject<ModuleSpawner> _modules;
    Inject<PingApi> _pingApi;
    Inject<QuestChainController> _quests;
    Inject<RegionMapApi> _regions;
    std::vector<NearbyMapObject> _settlements;
    Task<> _processing;
    Flow _hint;
};

}  // namespace Orvex
