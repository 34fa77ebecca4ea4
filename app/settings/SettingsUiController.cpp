/*
 * Adds the camera switch and the step counting to the shared settings, for players without the
 * newer screen. The switch for steps follows the stored value: turning it off writes 0 directly,
 * turning it on first opens a notice.
 */
#include "app/settings/SettingsUiController.h"

#include "app/safety/WarningUiPacewell.h"
#include "engine/device/StoredSettings.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static constexpr const char* kPacewell = "Pacewell";

void SettingsUiController::OnCreate() {
    SettingsScreen::OnCreate();
    LoadToggle(*_toggleAr, *_settings, "ArCamera");
    UpdatePacewellUi();
    _togglePacewell->Changed.Add(*this, &SettingsUiController::TogglePacewell);
}

void SettingsUiController::OnOpen() {
    SettingsScreen::OnOpen();
    _nicknameButton->Show(_playerApi->HasNickname());
}

void SettingsUiController::UpdatePacewellUi() {
    _togglePacewell->SetOnWithoutNotify(_settings->GetInt(kPacewell) == 1);
}

// Steps are only counted once the player has agreed, which the notice stores.
void SettingsUiController::TogglePacewell(bool on) {
    if (!on) return _settings->SetInt(kPacewell, 0);
    auto& notice = static_cast<WarningUiPacewell&>(_warnings->Create(WarningType::Pacewell));
    // The switch is already on while the notice shows. Reading the store again turns it back off
    // if the player closed the notice without agreeing.
    notice.OnWarningFinished.Add(*this, &SettingsUiController::UpdatePacewellUi);
}

}  // namespace Orvex
