#pragma once

#include "engine/ui/Gestures.h"

namespace Orvex {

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

}  // namespace Orvex
