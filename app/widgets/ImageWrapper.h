#pragma once

#include "engine/ui/Element.h"

namespace Orvex {

// Brings a panned background that repeats itself back by whole periods.
class ImageWrapper : public Element {
public:
    float MaxPosX = 0, MaxPosY = 0;    // the periods
    HandlerList<> WrappedX, WrappedY;  // what moves along goes back too
    void OnUpdate() override;
};

}  // namespace Orvex
