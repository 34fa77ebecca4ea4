#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Control.h"

namespace Orvex {

// Leads to the dice. While they can be thrown it shakes every now and then.
class SettlementDiceTossButton : public Button {
public:
    bool IsReady() const { return _shaking.Running(); }
    void SetReady(bool isReady);

private:
    void ShakeDice();
    Tween _shaking;
};

}  // namespace Orvex
