#include "world/hud/SidebarPromotion.h"

#include "engine/core/FrameLoop.h"

namespace Orvex {

Task<bool> SidebarPromotion::Offer(PromotionData promotion, std::function<bool()> isDue) {
    const std::string id = promotion.id;
    const auto isTapped = std::make_shared<bool>(false);
    promotion.callback = [isTapped] { *isTapped = true; };
    if (_sidebar) _sidebar->AddPromotion(std::move(promotion));
    co_await Until([&] { return *isTapped || !isDue(); });
    if (_sidebar) _sidebar->RemovePromotion(id);
    co_return *isTapped;
}

}  // namespace Orvex
