/*
 * Turns the player's yes or no into a stored setting and a follow-up warning. Both buttons end in
 * Answer, which tells the listeners, opens the confirmation or the permission notice, and then
 * removes this one. The permission notice has two pages: OK leads to the second, whose settings
 * button closes it.
 */
#include "app/safety/WarningUiPacewell.h"

#include "engine/device/StoredSettings.h"

namespace Orvex {

void WarningUiPacewell::OnCreate() {
    WarningUi::OnCreate();
    _closeButton->Clicked.Add(*this, [this] { Answer(false); });
}

void WarningUiPacewell::Answer(bool accepted) {
    if (accepted) {
        _stored->SetInt("Pacewell", 1);
        OkSelected.Run();
    }
    OnWarningFinished.Run(accepted);
    _warnings->Create(accepted ? WarningType::PacewellConfirmed : WarningType::PacewellPermissions);
    // Last, because the lines above still use members of this component.
    Host().Destroy();
}

void WarningUiPacewellPermissions::OnCreate() {
    WarningUi::OnCreate();
    _openSettings->SetActive(false);
    _settingsButton->Clicked.Add(*this, [this] { Host().Destroy(); });
}

void WarningUiPacewellPermissions::OnOk() {
    _okButton->Hide();
    _instructions->SetActive(false);
    _openSettings->SetActive(true);
}

}  // namespace Orvex
