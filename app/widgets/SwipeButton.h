#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Control.h"

namespace Orvex {

// A button that a finger can draw aside, to what lies behind its right end.
class SwipeButton : public Button {
public:
    // How far; 0 holds it.
    void SetReach(float units);

    bool TakesDrag(const Touch& touch) const override;
    void OnDragBegin(const Touch&) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override;

private:
    float _reach = 0, _speed = 0;
    Tween _settling;
};

}  // namespace Orvex
