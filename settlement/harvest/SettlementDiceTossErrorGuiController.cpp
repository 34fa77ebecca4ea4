/*
 * Starts with the waiting panel, the error and the warning hidden.
 */
#include "settlement/harvest/SettlementDiceTossErrorGuiController.h"

namespace Orvex {

void SettlementDiceTossErrorGuiController::OnCreate() {
    HideBuffer();
    HideError();
    HideWarning();
}

}  // namespace Orvex
