#pragma once

#include "engine/data/Curve.h"
#include "engine/ui/Control.h"

namespace Orvex {

// A column of colours with a handle; its value is the place on the gradient, 0 at the bottom.
class CharacterCreationColorPicker : public Control {
public:
    HandlerList<float> Picked;  // by the player

    // Without it there is nothing to pick.
    void Initialize(const Gradient& colors, float startValue);
    float Value() const { return _value; }

    void OnPress(const Touch& touch) override { Follow(touch); }
    bool TakesDrag(const Touch&) const override { return _colors != nullptr; }
    void OnDrag(const Touch& touch) override { Follow(touch); }
    bool BlocksTouches() const override { return true; }
    void Draw(Painter& painter) override;

private:
    void Follow(const Touch& touch);

    const Gradient* _colors = nullptr;
    float _value = 0;
};

}  // namespace Orvex
