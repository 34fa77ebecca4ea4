#pragma once

#include "engine/ui/Element.h"

namespace Orvex {

// Scales its element to its parent, whatever size that has.
class ScaleToFitParent : public Element {
public:
    enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };
    AspectMode Mode = AspectMode::FitInParent;
    glm::vec2 NaturalSize{0};  // its own at first
    void OnLateUpdate() override;
};

}  // namespace Orvex
