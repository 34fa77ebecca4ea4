#pragma once

#include "engine/ui/Gestures.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// A piece of a treasure map that is still covered. Held long enough, it comes off.
class MapScratcherSquare : public Component {
public:
    HandlerList<> LongPressFinished;
    float LongPressDuration = 1.5f;

    void UpdateRpCost(int cost, bool hasEnough);
    // It is off; with a pop, if the player has just seen to that.
    void Reveal();

    void OnCreate() override;

private:
    void RevealPop();
    void RevealImmediately();
    void Press();
    void FlashRed();

    Slot<TouchArea> _cover{this, "cover"};
    Slot<Label> _cost{this, "cost"};
    Ref<LongPressGesture> _press;
    Tween _reveal;
    bool _hasEnough = true, _isHeld = false;
};

}  // namespace Orvex
