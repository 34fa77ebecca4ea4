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
    // Already off.
    void RevealImmediately();

    void OnCreate() override;

private:
    void Press();
    void FlashRed();

    Slot<Panel> _cover{this, "cover"};
    Slot<Label> _cost{this, "cost"};
    Ref<LongPressGesture> _press;
    Tween _reveal;
    bool _hasEnough = true;
};

}  // namespace Orvex
