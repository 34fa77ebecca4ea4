#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Control.h"

namespace Orvex {

// A card in the player's hand, with how many copies of it are left.
class SwiperCard : public Control {
public:
    HandlerList<> Clicked;  // a finger has come over it
    HandlerList<> Swiped;   // and has left it without being lifted

    // A card that isn't asked for stays pale. A disabled one has been put in often enough.
    void SetAmount(int amount, bool isOn, bool isDisabled);
    bool IsOn() const { return _isOn; }
    // A copy that lies in the same place, below `parent`. This one takes no touch until the next SetAmount.
    Element& CreateFlyingCard(Node& parent);
    // No, not this one.
    void PlayWiggle();

    void OnPointerEnter(const Touch& touch) override;
    void OnPointerExit(const Touch& touch) override;

private:
    bool _isOn = false, _takesTouches = false, _isTouched = false;
    Tween _wiggle;
};

// Where cards of one kind go.
class SwiperPlace : public Graphic {
public:
    // Red while the player holds too few for the rest.
    void SetAmount(int amount, int most, bool hasEnough);
    void SetAnyAmount(int amount, int most, bool hasEnough);

private:
    void Tell(const std::string& text, bool lacks);
};

}  // namespace Orvex
