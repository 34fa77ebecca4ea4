/*
 * Asks before the game goes to the background, when back is pressed on the map. AndroidExitApp
 * creates the question and keeps a reference to it, so a second one can't open on top. The
 * question removes itself on cancel or when the game gains focus.
 */
#include "app/screens/AndroidExitApp.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/device/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/media/AndroidBackButton.h"

namespace Orvex {

void WarningUiAndroidExit::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(101); }  // over any other question

void WarningUiAndroidExit::OnCreate() {
    _cancelButton->Clicked.Add(*this, [this] { Host().Destroy(); });
    // While the question is open, the back key counts as Cancel.
    _cancelButton->Host().Add<AndroidBackButton>();
    _exitButton->Clicked.Add(*this, [this] { Scope().Get<Device>().MoveToBackground(); });
}

void WarningUiAndroidExit::OnFocus(bool focused) {
    // Leaving doesn't remove the question; it goes when the player comes back and the game regains
    // focus.
    if (focused) Host().Destroy();
}

void AndroidExitApp::OnCreate() { Ui::In(Scope()).input->BackPressed.Add(*this, &AndroidExitApp::OnBackKey); }

void AndroidExitApp::OnBackKey() {
    if (_screenHistoryManager->CurrentScreenId() == kWorldView && !_androidExitWarning)
        _androidExitWarning = Host().Create<WarningUiAndroidExit>();
}

}  // namespace Orvex
