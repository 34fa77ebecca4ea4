#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class ScreenHistoryManager;

// Asks whether to leave the game, which then goes on in the background.
class WarningUiAndroidExit : public Component {
public:
    void OnJoin() override;
    void OnCreate() override;
    void OnFocus(bool focused) override;

private:
    Slot<Button> _cancelButton{this, "cancelButton"}, _exitButton{this, "exitButton"};
};

// Puts that question when the back key is pressed on the map and nothing there takes it.
class AndroidExitApp : public Component {
public:
    void OnCreate() override;

private:
    void OnBackKey();

    Inject<ScreenHistoryManager> _screenHistoryManager;
    Ref<WarningUiAndroidExit> _androidExitWarning;
};

}  // namespace Orvex
