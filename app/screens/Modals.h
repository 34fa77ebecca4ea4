#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Slides its element up from below the place where it rests, the bottom of the screen at first, and down
// again. Hidden until then.
class ModalAnimation : public Component {
public:
    std::function<void()> OnConfirm;

    void Show(float duration = 0.35f);
    void Hide(float duration = 0.25f);
    // All the way up.
    bool IsShowing() const { return _isShowing && !_slide.Running(); }
    void Confirm() const {
        if (OnConfirm) OnConfirm();
    }

    void OnJoin() override;

private:
    void Slide(float from, float to, float duration);

    Ref<RectTransform> _root;
    float _rest = 0;
    Tween _slide;
    bool _isShowing = false;
};

// A panel that goes away with its button.
class OKModal : public Component {
public:
    HandlerList<> OnOKButton;
    void OnCreate() override;

private:
    Slot<Button> _okButton{this, "okButton"};
};

}  // namespace Orvex
