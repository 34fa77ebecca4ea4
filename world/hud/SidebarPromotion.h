#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "world/hud/IQuestSidebar.h"

namespace Orvex {

// Something that can wait beside the map.
//   while (true) {
//       co_await Until([&] { return isDue(); });
//       if (co_await Offer({.id = "dailyrecap", .flyout = "Daily Recap"}, isDue)) co_await Open();
//   }
class SidebarPromotion : public Service {
protected:
    // Until it is tapped: true; or no longer due: false.
    Task<bool> Offer(PromotionData promotion, std::function<bool()> isDue);

private:
    Inject<IQuestSidebar> _sidebar{Need::Optional};
};

}  // namespace Orvex
