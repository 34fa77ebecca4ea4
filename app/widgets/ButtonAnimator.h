#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Toggle.h"

namespace Orvex::UI {

// A button that presses something else with it, and may lie over a slider that can be dragged all the same.
class ButtonAnimator : public Button {
public:
    Ref<Slider> BtnSlider;
    Ref<Node> TargetSceneObject;
    float ScalePressed = 0.95f;

    void OnPress(const Touch&) override;
    void OnRelease(const Touch&) override;
    bool TakesDrag(const Touch& touch) const override { return BtnSlider && BtnSlider->TakesDrag(touch); }
    void OnDrag(const Touch& touch) override {
        if (BtnSlider) BtnSlider->OnDrag(touch);
    }

private:
    std::optional<glm::vec3> _startScale;
    Tween _scaling;
};

}  // namespace Orvex::UI
