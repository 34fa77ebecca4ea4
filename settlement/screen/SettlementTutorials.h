#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Flow.h"
#include "engine/ui/Widgets.h"
#include "guide/Without.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class InventoryManager;
class ModuleSpawner;
class PlayerInventoryUpdate;
class QuestChainController;
class SettlementModel;
class SettlementScene;
struct IPoiDepletedTimer;

// What players are shown on their first visits to settlements: how the dice pay, what a faction's town is,
// how it grows, where victory points come from, and what can be done at home. On the node of the settlement's
// screen.
class SettlementTutorials : public Component {
public:
    // What the lessons are about.
    struct Parts {
        Ref<Element> buttons, scores, backButton, growHint, fabledHarvest;
        Ref<Button> buildButton, growButton, tradeButton, harvestDiceButton, suggestedActionButton,
            exitButton;
    };
    // The lesson that is due, if any, and then the next one.
    void Begin(Parts parts);
    bool IsTeaching() const { return _lesson.Running(); }
    // The first dice have been thrown: the player is to go on elsewhere before building.
    bool IsBuildingClosed() const { return _noBuilding.has_value(); }
    // A hand on the build button as long as the player has to learn of victory points.
    void PointAtBuilding(bool isWanted);
    // The player sees what can grow, and then no longer.
    void ExplainGrowing();
    void EndGrowing() {
        if (!_hasGrown) _growing.Stop();
    }
    bool CanRunGrowTileTutorial() const;
    bool CanRunGrowTownCenterTutorial() const;

private:
    // Players of the first tutorial learn some things by steps of their own.
    bool IsOld() const;
    bool ShouldStartSettlementTutorial() const;
    bool GoldenSettlementTutorialStart() const;

    Task<> Teach();
    Flow TileChosen();
    Task<> ShowDice();
    Task<> ShowHometown();
    Task<> ShowFirstSettlement();
    Task<> ShowGrowing();
    Task<> ShowBuilding();
    Task<> ShowPrice();
    Task<> ExplainPrice(Ref<Node> panel);
    Task<> ShowLand();
    void FocusLand();
    Task<> ShowTiles();
    Task<> ShowTownCenter();
    Task<> ShowGiving(ScreenId<> panel, const char* button, Flow given);
    Task<> Praise(Ref<Node> changed, const char* step);
    void DisableBuilding();

    Inject<ModuleSpawner> _guide;
    Inject<QuestChainController> _chain;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<IPoiDepletedTimer> _depleted;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Parts _parts;
    Flow _lesson, _hint, _growing;
    std::optional<Without> _noBuilding;
    bool _hasGrown = false;
};

}  // namespace Orvex
