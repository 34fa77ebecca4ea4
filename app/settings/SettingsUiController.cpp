#include "app/settings/SettingsUiController.h"

#include "app/screens/UiGenericConfirmation.h"
#include "engine/device/StoredSettings.h"

namespace Orvex {

static const ShownBy<SettingsUiController> kSettings{"ClassicSettings"};
static constexpr const char* kPacewell = "Pacewell";

void SettingsUiController::OnCreate() {
    SettingsScreen::OnCreate();
    LoadToggle(*_toggleAr, *_settings, "ArCamera");
    _togglePacewell->SetOnWithoutNotify(_settings->GetInt(kPacewell) == 1);
    _togglePacewell->Changed.Add(*this, &SettingsUiController::TogglePacewell);
}

// Steps are only counted in the background once the player has agreed to it.
void SettingsUiController::TogglePacewell(bool on) {
    if (!on) return _settings->SetInt(kPacewell, 0);
    _togglePacewell->SetOnWithoutNotify(false);
    Fire(GenericConfirmationSignal{
        .TitleText = "Count your steps?",
        .DescriptionText = "The game then reads your steps from the phone, also while you don't play.",
        .PrimaryButtonText = "Count them",
        .OnPrimaryClick =
            [this] {
                _settings->SetInt(kPacewell, 1);
                _togglePacewell->SetOnWithoutNotify(true);
            },
        .HasSecondaryButton = true,
        .Asker = this});
}

}  // namespace Orvex
