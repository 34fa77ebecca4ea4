#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Control.h"

namespace Orvex {

// Leads to the dice. While they can be thrown they shake every now and then, and else they are grey.
class SettlementDiceTossButton : public Button {
public:
    bool IsReady() const { return _shaking.Running(); }
    void SetReady(bool isReady);
    void ShakeDice();

    void OnCreate() override { ShowDice(false); }

private:
    void ShowDice(bool isReady);

    Slot<Picture> _redDice{this, "redDice"}, _yellowDice{this, "yellowDice"};
    Slot<Picture> _cooldown{this, "cooldown"};
    Tween _shaking;
};

}  // namespace Orvex
