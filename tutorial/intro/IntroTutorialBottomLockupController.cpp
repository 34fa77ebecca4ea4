/*
 * Shows or hides the backpack; when hidden it is transparent and also lets touches through, and
 * the signal reveals it after two seconds.
 */
#include "tutorial/intro/IntroTutorialBottomLockupController.h"

#include "engine/core/FrameLoop.h"

namespace Orvex {

void IntroTutorialBottomLockupController::SetShown(bool isShown) {
    _inventoryButton->SetInteractable(isShown);
    _mainContent->SetAlpha(isShown);
    _mainContent->SetBlocksTouches(isShown);
}

Task<> IntroTutorialBottomLockupController::OnRevealInventoryButtonSignal() {
    co_await Seconds(2);
    ShowLockup();
}

}  // namespace Orvex
