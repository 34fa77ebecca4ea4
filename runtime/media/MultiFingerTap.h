#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// Hears several fingers that touch the screen together, so many times in quick succession.
class MultiFingerTap : public Component {
public:
    HandlerList<> ClickEvent;
    int RequiredFingers = 3;
    int RequiredTaps = 1;
    float MaxTimeBetweenTaps = 0.4f;

    void OnStart() override;
    void OnUpdate() override;

private:
    void OnTouches(int fingers);
    int _taps = 0;
    float _tapTime = 0;
};

}  // namespace Orvex
