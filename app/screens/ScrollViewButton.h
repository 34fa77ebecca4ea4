#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Control.h"

namespace Orvex {

// A button that gives way like rubber while it is held.
class ScrollViewButton : public Button {
public:
    float ScalePressed = 0.95f;
    bool DynamicScaling = true;

    void OnStart() override { _startScale = Host().LocalScale(); }
    void OnPress(const Touch&) override;
    void OnRelease(const Touch&) override;
    void Draw(Painter& painter) override;

private:
    void ScaleTo(float factor);
    glm::vec3 _startScale{1};
    Tween _scaling;
};

}  // namespace Orvex
