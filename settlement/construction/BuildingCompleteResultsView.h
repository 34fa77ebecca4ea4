#pragma once

#include "app/screens/Screen.h"
#include "protocol/Forward.h"
#include "settlement/board/SettlementModel.h"
#include "world/effects/Effects.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class BuildingBenefits;
class BuildScreenUpgradeIcon;
class Effects;
class SettlementScene;
class SettlementViewSceneDirector;
class SoundManager;

// What has been built, or has reached a new level.
struct BuildingResult {
    std::string building;
    int level = 1;
    HexVertIndex plot;  // the town centre has none
    int points = 0;     // victory points that it brought
};

inline constexpr ScreenId<BuildingResult> kBuildResults{"SettlementViewUiBuildResults"};

// Celebrates it and tells what it is good for. What else changes in the settlement shows when the player goes
// on.
class BuildingCompleteResultsView : public ScreenFor<BuildingResult> {
public:
    void OnCreate() override;
    void OnOpen(const BuildingResult& result) override;
    void OnDestroy() override;

private:
    void ShowBenefits(const Building::BuildingProto& building);
    void Celebrate(int tier);
    Task<> Continue();

    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _title{this, "title"}, _name{this, "name"};
    Slot<Column> _benefits{this, "benefits"};
    Slot<Button> _continueButton{this, "continueButton"};
    Slot<Node> _upgradeIcons{this, "upgradeIcons"};

    Inject<BuildingApi> _buildings;
    Inject<BuildingBenefits> _tells;
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    Inject<PlatformAPI::LocalizationManager> _texts;

    BuildingResult _result;
    bool _isTownHall = false;
    Ref<BuildScreenUpgradeIcon> _upgradeIcon;
    std::optional<SettlementModel::Freeze> _freeze;
    std::shared_ptr<FlightOrders> _confetti;
};

}  // namespace Orvex
