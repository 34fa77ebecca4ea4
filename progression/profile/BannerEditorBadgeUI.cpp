/*
 * Draws a place on the banner by its state, and lets its badge follow the finger. Letting go
 * always puts it back; moving it for good is up to the handlers of Dropped.
 */
#include "progression/profile/BannerEditorBadgeUI.h"

namespace Orvex {

void BannerEditorBadgeUI::Show(BadgeState state, const std::string& badge, int level) {
    _state = state;
    _level = level;
    // Indexed by BadgeState, so both must keep the same order.
    static constexpr const char* kIcons[] = {"plus", "lock", "", "coin"};
    SetStyle(state == BadgeState::Assigned ? "square picked" : "square");
    SetIcon(state == BadgeState::Assigned ? badge : kIcons[size_t(state)]);
    SetAlpha(state == BadgeState::Locked ? 0.5f : 1);
}

void BannerEditorBadgeUI::OnDrag(const Touch& touch) {
    // Converts from the screen to the layout: if 100 wide here covers 200 there, a move of 50
    // becomes 25.
    const float scale = Transform().WorldArea().width / std::max(Transform().Width(), 1.f);
    Transform().SetAnchoredPosition(_from + touch.Moved() / std::max(scale, 0.01f));
}

void BannerEditorBadgeUI::OnDragEnd(const Touch& touch) {
    Transform().SetAnchoredPosition(_from);
    if (!touch.isCancelled) Dropped.Run(touch.position);
}

}  // namespace Orvex
