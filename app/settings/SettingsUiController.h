/*
 * Declares the classic settings screen, whose step switch is set from the store both on creation
 * and after the notice.
 */
#pragma once

#include "app/safety/WarningUi.h"
#include "app/settings/SettingsScreen.h"

namespace Orvex {

// The settings as they were before SETTINGS_V2.
class SettingsUiController : public SettingsScreen {
public:
    void OnCreate() override;
    void OnOpen() override;

private:
    void UpdatePacewellUi();
    void TogglePacewell(bool on);

    Slot<Toggle> _toggleAr{this, "toggleAr"}, _togglePacewell{this, "togglePacewell"};
    Inject<StoredSettings> _settings;
    Inject<WarningUi::Factory> _warnings;
};

}  // namespace Orvex
