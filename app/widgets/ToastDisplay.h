#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Graphic.h"

namespace Orvex {

// A line that slides in, stays a while and goes.
class ToastDisplay : public Component {
public:
    float ShowPositionY = 10, HidePositionY = -200;

    void ShowToastSuccess(std::string text) { Show(std::move(text), "toast good"); }
    void ShowToastFailure(std::string text) { Show(std::move(text), "toast danger"); }
    void HideToast() { _toastText->SetText(""); }
    // Only slides; the text stays what it is.
    void AnimateToastOn() { Slide(ShowPositionY); }
    void AnimateToastOff() { Slide(HidePositionY); }

    void OnCreate() override { _toastText->Hide(); }

private:
    void Show(std::string text, std::string_view style);
    void Slide(float y);
    Slot<Label> _toastText{this, "toastText"};
    Tween _slide;
};

}  // namespace Orvex
