#pragma once

#include "engine/ui/Control.h"

namespace Orvex {

// Keeps drags across for itself; those up and down go to the list that it lies in.
class ReadBackgroundInputEventListener : public Control {
public:
    HandlerList<const Touch&> OnPointerDownEvent, OnDragEvent, OnPointerUpEvent;

    const char* Kind() const override { return "touch"; }
    bool BlocksTouches() const override { return true; }
    bool TakesDrag(const Touch& touch) const override {
        return std::abs(touch.Moved().y) <= std::abs(touch.Moved().x);
    }
    void OnDragBegin(const Touch& touch) override { OnPointerDownEvent.Run(touch); }
    void OnDrag(const Touch& touch) override { OnDragEvent.Run(touch); }
    void OnDragEnd(const Touch& touch) override { OnPointerUpEvent.Run(touch); }
};

}  // namespace Orvex
