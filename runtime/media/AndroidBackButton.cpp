/*
 * Keeps the Button on the same node listed in the UI input's backButtons while it counts as
 * visible. Visibility is worked out anew at every update, but the list is touched only when the
 * answer changes; a button that reappears goes to the end.
 */
#include "runtime/media/AndroidBackButton.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

void AndroidBackButton::OnEnable() { SetValid(true); }
void AndroidBackButton::OnUpdate() { SetValid(IsVisible()); }

bool AndroidBackButton::IsVisible() const {
    constexpr float kTransparent = 0.7f;
    // Each group is judged by itself: 0.8 inside 0.8 passes, though together they show 0.64.
    for (const Node* node = &Host(); node; node = node->Parent()) {
        if (const auto* group = node->Get<CanvasGroup>(); group && group->Alpha() < kTransparent)
            return false;
        if (const auto* canvas = node->Get<Canvas>(); canvas && !canvas->Enabled()) return false;
    }
    const Rect screen{0, 0, Ui::In(Scope()).ScreenSize().x, Ui::In(Scope()).ScreenSize().y};
    return !Host().AsRect() || screen.Contains(Host().AsRect()->WorldArea().Center());
}

void AndroidBackButton::SetValid(bool valid) {
    auto* button = Host().Get<Button>();
    // Without a button _valid stays as it was, so one added later is still entered.
    if (!button || std::exchange(_valid, valid) == valid) return;
    auto& buttons = Ui::In(Scope()).input->backButtons;
    std::erase(buttons, Ref<Control>(button));
    if (valid) buttons.emplace_back(button);
}

}  // namespace Orvex
