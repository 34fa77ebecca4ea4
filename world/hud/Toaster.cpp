/*
 * Slides a panel up from below, keeps it in sight and takes it away again. ShowToast, HideToast
 * and Clear share the one tween _slide and kill it before they do anything else to the panel's
 * movement, so that an earlier toast can't hide a later one.
 */
#include "world/hud/Toaster.h"

namespace Orvex {

// Hidden by its own height, and some more for the shadow.
static glm::vec2 Away(const Element& panel) { return {0, -panel.Transform().Height() - 60}; }

void Toaster::OnCreate() { Clear(); }

void Toaster::ShowToast(std::string msg, std::string desc, float duration) {
    if (duration > 0) Duration = duration;
    const std::pair<Label*, std::string*> lines[] = {{_message.Get(), &msg}, {_description.Get(), &desc}};
    for (const auto& [label, text] : lines)
        if (!text->empty()) {
            label->Show();
            label->SetText(std::move(*text));
        }
    _slide.Kill();
    _main->Show();
    _main->Transform().SetAnchoredPosition(Away(*_main));
    // With the default values the panel rises for 0.5 s, stays for 2.2 s and sinks for 0.5 s, so
    // it is hidden after 3.2 s.
    _slide = Sequence(*this)
                 .Interval(DelayedStart)
                 .Append(MoveAnchored(*_main, {0, 0}, 0.5f).SetEase(Ease::InOutQuad))
                 .Interval(Duration)
                 .Append(MoveAnchored(*_main, Away(*_main), 0.5f).SetEase(Ease::InOutQuad))
                 .Call([this] { _main->Hide(); })
                 .Run();
}

// Starts from wherever the panel is, even halfway up. A hidden panel stays as it is.
void Toaster::HideToast(float afterDelay) {
    if (!_main->Host().Active()) return;
    _slide.Kill();
    _slide = MoveAnchored(*_main, Away(*_main), 0.5f).SetEase(Ease::InOutQuad).SetDelay(afterDelay);
    _slide.OnComplete([this] { _main->Hide(); });
}

void Toaster::SetIcon(std::string_view icon) {
    _icon->Show(!icon.empty());
    _icon->SetIcon(icon);
}

void Toaster::Clear() {
    _slide.Kill();
    _icon->Hide();
    _message->Hide();
    _description->Hide();
    _main->Hide();
}

}  // namespace Orvex
