/*
 * The passenger button goes straight to the ordinary OK of a warning, while the driver button
 * swaps the first step for the second.
 */
#include "app/safety/WarningUiSpeedWarning.h"

namespace Orvex {

void WarningUiSpeedWarning::OnCreate() {
    WarningUi::OnCreate();
    _step2->SetActive(false);
    _passengerButton->Clicked.Add(*this, &WarningUi::OnOk);
    _driverButton->Clicked.Add(*this, [this] {
        _step1->SetActive(false);
        _step2->SetActive(true);
    });
}

}  // namespace Orvex
