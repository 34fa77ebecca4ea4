#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// Its sand runs as the time does.
class Hourglass : public Graphic {
public:
    // Of the whole time, from 1 down to 0.
    void SetLeft(float left) { _left = std::clamp(left, 0.f, 1.f); }

    void Draw(Painter& painter) override;
    bool BlocksTouches() const override { return false; }

private:
    float _left = 1;
};

}  // namespace Orvex
