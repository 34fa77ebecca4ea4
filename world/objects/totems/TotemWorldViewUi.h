#pragma once

#include "app/screens/Screen.h"
#include "engine/core/Flow.h"
#include "guide/ModuleSpawner.h"

namespace Orvex {

class TotemsController;

// Lies over the map while the player looks through the totem's eyes: says so, and leads to a first place.
class TotemWorldViewUi : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnBackKey() override;

private:
    Task<> Instruct();

    Slot<Label> _worldOverlay{this, "worldOverlay"};
    Slot<Button> _exitButton{this, "exitButton"};
    Inject<TotemsController> _totems;
    Inject<ModuleSpawner> _modules;
    Flow _instruction;
    Ref<Node> _place;
    TutorialHand _hand;
};

}  // namespace Orvex
