#pragma once

#include "engine/ui/Control.h"

namespace Orvex {

// A button whose looks while pressed or switched off are those of everything on it.
class ButtonWithChildren : public Button {
public:
    bool Begin(float& alpha) const override;
    float Opacity() const override { return Alpha(); }
    void DrawAbove(Painter& painter) override;
};

}  // namespace Orvex
