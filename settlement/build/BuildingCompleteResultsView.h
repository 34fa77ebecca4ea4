#pragma once

#include "app/screens/Screen.h"
#include "settlement/board/SettlementModel.h"
#include "world/effects/Effects.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class BuildingBenefits;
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

// Celebrates it and tells what it is good for. Opened with a BuildingResult. What others do in the settlement
// shows when the player goes on.
class BuildingCompleteResultsView : public Screen {
public:
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal& signal) override;
    void OnDestroy() override;

private:
    void Celebrate(const BuildingResult& result, bool isTownHall, int tier);

    Slot<Label> _title{this, "title"}, _name{this, "name"};
    Slot<Column> _benefits{this, "benefits"};
    Slot<Button> _continueButton{this, "continueButton"};

    Inject<BuildingApi> _buildings;
    Inject<BuildingBenefits> _tells;
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    Inject<PlatformAPI::LocalizationManager> _texts;

    std::optional<SettlementModel::Freeze> _freeze;
    std::shared_ptr<FlightOrders> _confetti;
};

}  // namespace Orvex
