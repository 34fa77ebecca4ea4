#pragma once

#include "app/safety/WarningUi.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

// Offers to count the steps of the player's step counter.
class WarningUiPacewell : public WarningUi {
public:
    WarningUiPacewell() : WarningUi(WarningType::Pacewell) {}
    void OnCreate() override;
    void OnOk() override { Answer(true); }

    HandlerList<bool> OnWarningFinished;  // whether the player agreed

private:
    void Answer(bool accepted);

    Slot<Button> _closeButton{this, "closeButton"};
    Inject<StoredSettings> _stored;
    Inject<WarningUi::Factory> _warnings;
};

// Tells where to allow it; a second page shows the way to the settings.
class WarningUiPacewellPermissions : public WarningUi {
public:
    WarningUiPacewellPermissions() : WarningUi(WarningType::PacewellPermissions) {}
    void OnCreate() override;
    void OnOk() override;

private:
    Slot<Node> _instructions{this, "instructions"}, _openSettings{this, "openSettings"};
    Slot<Button> _settingsButton{this, "settingsButton"};
};

}  // namespace Orvex
