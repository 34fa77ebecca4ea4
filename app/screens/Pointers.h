#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Gestures.h"

namespace Orvex {

// Tells whether a finger is on it, and what the finger did since it came.
class DetectPointerOver : public Control {
public:
    bool enabled = true;  // else it tells nothing; its own switch, not the component's
    HandlerList<> OnTouchEnter, OnTouchExit, OnTouchDown, OnTouchUp;
    bool IsTouching() const { return _isTouching; }
    bool WasDown() const { return _wasDown; }
    bool WasUp() const { return _wasUp; }

    const char* Kind() const override { return "touch"; }
    bool BlocksTouches() const override { return true; }
    void OnPointerEnter(const Touch&) override;
    void OnPointerExit(const Touch&) override;
    void OnPress(const Touch&) override;
    void OnRelease(const Touch&) override;

private:
    bool _isTouching = false, _wasDown = false, _wasUp = false;
};

// Follows the first finger that goes down on its node in the world.
class TouchGesture : public Gesture {
public:
    HandlerList<> Touched, Touching;
    HandlerList<> Released;  // the finger slid off; one that is lifted tells nothing

    void OnUpdate() override;

protected:
    void OnTouchBegan() override;
    void OnTouchEnded(const Touch& touch) override;

private:
    std::optional<int> _primaryPointer;
};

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
