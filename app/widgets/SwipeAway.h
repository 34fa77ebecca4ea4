#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Control.h"

namespace Orvex {

// Lies with a row of a list: it follows the finger to the left, and tells once it has come far enough. Let go
// of, it comes back.
class SwipeAway : public Control {
public:
    float Distance = 400;
    HandlerList<> Swiped;

    // Out of sight; until Reset.
    void Leave();
    void Reset();

    bool TakesDrag(const Touch& touch) const override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override;
    void Draw(Painter&) override {}
    void DrawAbove(Painter&) override {}
    void OnDisable() override { Reset(); }

private:
    void MoveTo(float x) { Transform().SetAnchoredPosition({x, 0}); }

    Tween _glide;
    float _start = 0;
    bool _hasTold = false, _hasLeft = false;
};

}  // namespace Orvex
