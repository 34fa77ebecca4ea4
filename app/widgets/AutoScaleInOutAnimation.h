#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// Breathes: grows and shrinks again and again.
class AutoScaleInOutAnimation : public Component {
public:
    float StartScale = 1, EndScale = 1.1f, Time = 1;
    void OnStart() override { Breathe(); }

private:
    Task<> Breathe();
};

}  // namespace Orvex
