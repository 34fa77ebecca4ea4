/*
 * Shows a promotion in the sidebar, waits and takes it out again, whichever way the wait ends.
 * Without a sidebar, the wait ends only when it is no longer due.
 */
#include "world/hud/SidebarPromotion.h"

#include "engine/core/FrameLoop.h"

namespace Orvex {

Task<bool> SidebarPromotion::Offer(PromotionData promotion, std::function<bool()> isDue) {
    const std::string id = promotion.id;
    // Shared, since the callback handed to the sidebar may outlive this coroutine.
    const auto isTapped = std::make_shared<bool>(false);
    promotion.callback = [isTapped] { *isTapped = true; };
    if (_sidebar) _sidebar->AddPromotion(std::move(promotion));
    constexpr double kLookEvery = 0.5;  // a tap counts at once
    double nextLook = 0;
    co_await Until([&] {
        const double now = Loop().clock.realTime;
        if (*isTapped || now < nextLook) return *isTapped;
        nextLook = now + kLookEvery;
        return !isDue();
    });
    if (_sidebar) _sidebar->RemovePromotion(id);
    co_return *isTapped;
}

}  // namespace Orvex
