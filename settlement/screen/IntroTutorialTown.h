#pragma once

#include "engine/core/Flow.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class CraftingUtility;
class IntroTutorial;
class ModuleSpawner;
class SettlementScene;

// The screen of the town in which the game begins: all that a player can do there is to build, once the
// tutorial says so.
class IntroTutorialTown : public Component {
public:
    // Of the others none shows, whoever has shown them meanwhile.
    void Begin(Button& buildButton, std::vector<Ref<Node>> others);
    void Arrange();
    // The button has been pressed: is there anything to build with?
    bool CanBuild();

private:
    Inject<CraftingUtility> _crafting;
    Inject<IntroTutorial> _tutorial;
    Inject<ModuleSpawner> _guide;
    Inject<SettlementScene> _scene;
    Ref<Button> _buildButton;
    std::vector<Ref<Node>> _others;
    bool _isEmpty = false;
    Flow _hint;
};

}  // namespace Orvex
