#pragma once

#include "app/safety/WarningUi.h"

namespace Orvex {

// Asks players who travel fast whether they drive, and takes the places on the map away from them.
class SafetyController : public Component {
public:
    void OnCreate() override;
    void OnFocus(bool focused) override { _shownThisSession &= !focused; }

private:
    void OnAreYouDriving();

    Inject<ScreenHistoryManager> _screenHistory;
    Inject<WarningUi::Factory> _warnings;
    Ref<WarningUi> _warning;
    bool _shownThisSession = false;  // since the game came to the foreground
};

}  // namespace Orvex
