#pragma once

#include "engine/core/FrameLoop.h"
#include "engine/core/Scoped.h"

namespace Orvex {

// Between two taps on places lie two seconds. Ask last, after everything else that may refuse a tap.
class PoiTapDebounce : public Service {
public:
    // A yes closes the gate.
    bool IsTappable() {
        if (Loop().clock.gameTime < _nextTapTime) return false;
        _nextTapTime = Loop().clock.gameTime + 2;
        return true;
    }
    void ForceTappable() { _nextTapTime = 0; }

private:
    double _nextTapTime = 0;
};

// A place acts as if it had been tapped.
struct RequestPoiTap {
    std::string PoiId;
};

}  // namespace Orvex
