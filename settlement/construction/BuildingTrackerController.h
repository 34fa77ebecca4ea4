#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ToggleSwitch.h"
#include "app/widgets/UrlImageLoader.h"
#include "protocol/Forward.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "runtime/data/Mappings.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class BuildingTrackerApi;
class LoadingDots;
class PlayerInventoryUpdate;

// A building site that the player follows.
struct FollowedBuilding {
    Rpc::BuildPlotProto plot;
    bool isWanted = true;  // else it goes when the player has done with editing
};
struct TrackedPOI {
    std::string id, name, url;
    std::vector<FollowedBuilding> buildings;
};

class BuildingTrackerBuilding : public Component {
public:
    // Makes room for the switch that says whether the player still follows it.
    void Edit(bool isEditing);

    Slot<Element> container{this, "container"};
    Slot<CanvasGroup> contribution{this, "contribution"};
    Slot<Picture> picture{this, "picture"};
    Slot<Label> title{this, "title"}, resources{this, "resources"}, contributions{this, "contributions"},
        counter{this, "counter"};
    Slot<ProgressBar> progress{this, "progress"};
    Slot<Row> cost{this, "cost"};
    Slot<Toggle> track{this, "track"};

private:
    bool _isEditing = false;
};
class BuildingTrackerPOI : public Component {
public:
    Slot<UI::UrlImageLoader> image{this, "image"};
    Slot<Label> title{this, "title"};
    Slot<Column> buildings{this, "buildings"};
};

// How the building sites get on that the player has begun, settlement by settlement.
class BuildingTrackerController : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;

private:
    Task<> GetTrackedBuildings();
    Task<> EditDone();
    Task<> UntrackUnwanted();
    void ShowPlaces();
    void Fill(BuildingTrackerBuilding& row, FollowedBuilding& building);
    void ShowOwned();

    Slot<Button> _closeButton{this, "closeButton"}, _editDoneButton{this, "editDoneButton"};
    Slot<Row> _owned{this, "owned"};
    Slot<Column> _content{this, "content"};
    Slot<Label> _noTracking{this, "noTracking"};
    Slot<LoadingDots> _loading{this, "loading"};
    Inject<BuildingApi> _buildings;
    Inject<BuildingMappings> _looks;
    Inject<BuildingTrackerApi> _tracker;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::vector<TrackedPOI> _places;
    bool _isEditing = false, _hasFailed = false;
};

}  // namespace Orvex
