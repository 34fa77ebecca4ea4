#pragma once

#include "app/safety/WarningUi.h"

namespace Orvex {

// Asks whether the player drives; a driver is told once more not to play.
class WarningUiSpeedWarning : public WarningUi {
public:
    WarningUiSpeedWarning() : WarningUi(WarningType::TooFast) {}
    void OnCreate() override;

private:
    Slot<Node> _step1{this, "step1"}, _step2{this, "step2"};
    Slot<Button> _passengerButton{this, "passengerButton"}, _driverButton{this, "driverButton"};
};

}  // namespace Orvex
