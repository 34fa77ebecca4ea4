#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"

namespace Orvex {

// For a button that can't be taken back. Where it comes in the place of something else, a tap there may still
// be meant for that: it counts only once the finger has paused. Until then the button looks resting to fast
// fingers. Whoever insists gets their way after a while.
class SecondTapGuard : public CanvasGroup {
public:
    float mostSeconds = 2;

    void OnCreate() override;
    void Await();
    // The next tap counts.
    void End();

private:
    void AwaitPause();

    double _latest = 0;  // real time
    Tween _pause;
};

}  // namespace Orvex
