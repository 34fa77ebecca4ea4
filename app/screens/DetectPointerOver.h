#pragma once

#include "engine/ui/Control.h"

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

}  // namespace Orvex
