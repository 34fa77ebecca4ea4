#pragma once

#include "engine/core/Task.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "world/IBottomLockupController.h"

namespace Orvex {

// All that the tutorial with which the game begins has of the map's interface: the backpack, once the player
// has been told of it.
class IntroTutorialBottomLockupController : public Component, public IBottomLockupController {
public:
    void ChangeState(HudState) override {}
    void ShowLockup() { SetShown(true); }
    void HideLockup() { SetShown(false); }
    void ToggleBlocksRaycasts(bool blocks) { _mainContent->SetBlocksTouches(blocks); }

    Task<> OnRevealInventoryButtonSignal();
    void OnHideInventoryButtonSignal() { HideLockup(); }

    void OnCreate() override { HideLockup(); }

private:
    void SetShown(bool isShown);

    Slot<CanvasGroup> _mainContent{this, "mainContent"};
    Slot<Button> _inventoryButton{this, "backpackButton"};
};

}  // namespace Orvex
