/*
 * Moves a toast with one tween at a time. Show sets look and text, slides in, waits, slides out
 * and hides; Slide takes the present text to one height and leaves it shown there.
 */
#include "app/widgets/ToastDisplay.h"

#include "engine/ui/Tweens.h"

namespace Orvex {

void ToastDisplay::Slide(float y) {
    _toastText->Show();
    _slide.Kill();
    _slide = MoveAnchored(*_toastText, {0, y}, 1);
}

void ToastDisplay::Show(std::string text, std::string_view style) {
    _toastText->SetStyle(style);
    _toastText->SetText(std::move(text));
    _toastText->Show();
    // An older sequence would otherwise hide this toast early.
    _slide.Kill();
    _toastText->Transform().SetAnchoredPosition({0, HidePositionY});
    _slide = Sequence(*this)
                 .Append(MoveAnchored(*_toastText, {0, ShowPositionY}, 1))
                 .Interval(4)
                 .Append(MoveAnchored(*_toastText, {0, HidePositionY}, 1))
                 .Call([this] { _toastText->Hide(); })
                 .Run();
}

}  // namespace Orvex
