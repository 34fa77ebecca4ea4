#pragma once

#include "engine/core/Flow.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class ModuleSpawner;
class QuestChainController;
class SettlementModel;
class SettlementScene;

// What players are shown on their first visits to a faction's settlement: what it is, how it grows, and where
// victory points come from. On the node of the settlement's screen.
class SettlementTutorials : public Component {
public:
    // What the lessons are about.
    struct Parts {
        Ref<Element> buttons, scores;
        Ref<Button> buildButton, growButton, tradeButton, suggestedActionButton;
    };
    // The lesson that is due, if any, and then the next one.
    void Begin(Parts parts);
    bool IsTeaching() const { return _lesson.Running(); }
    // A hand on the build button as long as the player has to learn of victory points.
    void PointAtBuilding(bool isWanted);

private:
    Task<> Teach();
    Task<> ShowFirstSettlement();
    Task<> ShowGrowing();

    Inject<ModuleSpawner> _guide;
    Inject<QuestChainController> _chain;
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Parts _parts;
    Flow _lesson, _hint;
};

}  // namespace Orvex
