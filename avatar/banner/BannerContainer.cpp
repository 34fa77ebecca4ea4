#include "avatar/banner/BannerContainer.h"

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/math/FirstOrNull.h"

namespace Orvex {

void BannerContainer::Show(const Badge::BannerProto& banner, Faction::FactionColor faction,
                           std::span<const Inventory::AchievementStatusProto* const> achievements) {
    auto pattern = _patterns->find(banner.active_pattern_id());
    if (pattern == _patterns->end()) pattern = _patterns->find("BANNERDEFAULT");
    const auto& [blue, red, yellow] = pattern->second;
    _cloth->SetIcon(faction == Faction::RED ? red : faction == Faction::YELLOW ? yellow : blue);
    _cloth->SetAlpha(faction == Faction::UNSET_FACTION ? 0.4f : 1);

    std::vector<std::string> icons;
    for (int slot = 0; slot < int(banner.available_badge_slots()); ++slot)
        for (const auto& badge : banner.badges()) {
            if (badge.slot() != slot) continue;
            for (const auto* status : achievements)
                if (status->achievement_status_id() == badge.achievement_status_id())
                    if (const auto known = _badgePictures->find(status->achievement().id());
                        known != _badgePictures->end())
                        icons.push_back(known->second.UISprite);
        }
    _badges->Show<Picture>(icons.size(), [&](Picture& picture, size_t i) {
        picture.SetStyle("chit");
        picture.SetIcon(icons[i]);
    });
}

}  // namespace Orvex
