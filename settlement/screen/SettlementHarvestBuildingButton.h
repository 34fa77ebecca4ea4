#pragma once

#include "engine/core/Task.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "runtime/data/Mappings.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BoardBuilding;
class BuildingApi;
class BuildingHarvest;
class SettlementScene;

// Takes what a building of the open settlement has ready, without the way to it. It stands for the first such
// building until that has nothing more, and is gone while there is none.
class SettlementHarvestBuildingButton : public Button {
public:
    // From time to time: whether the player may harvest here now.
    void UpdateStatus(bool isAllowed);

    void OnCreate() override;

private:
    // Ready by itself after some time, not by the dice.
    bool IsHarvestable(const BoardBuilding* building) const;
    void UpdateVisuals();
    void SetShowing(bool showing);
    Task<> OnHarvest();

    Inject<BuildingApi> _buildings;
    Inject<BuildingHarvest> _harvest;
    Inject<BuildingMappings> _buildingMappings;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SettlementScene> _scene;
    Ref<BoardBuilding> _harvestBuilding;
    Tween _fade;
    bool _showing = false;
};

}  // namespace Orvex
