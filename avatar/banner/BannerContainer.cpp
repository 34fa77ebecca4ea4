#include "avatar/banner/BannerContainer.h"

#include "app/widgets/RarityFrame.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/math/FirstOrNull.h"

namespace Orvex {

const std::string& BannerContainer::PictureOf(const BannerCustomizationMappings& patterns,
                                              const std::string& id, Faction::FactionColor faction) {
    auto pattern = patterns.find(id);
    if (pattern == patterns.end()) pattern = patterns.find("BANNERDEFAULT");
    const auto& [blue, red, yellow] = pattern->second;
    return faction == Faction::RED ? red : faction == Faction::YELLOW ? yellow : blue;
}

void BannerContainer::Show(const Badge::BannerProto& banner, Faction::FactionColor faction,
                           std::span<const Inventory::AchievementStatusProto* const> achievements) {
    _cloth->SetIcon(PictureOf(*_patterns, banner.active_pattern_id(), faction));
    _cloth->SetAlpha(faction == Faction::UNSET_FACTION ? 0.4f : 1);

    struct Worn {
        std::string icon;
        uint32_t level;
    };
    std::vector<Worn> worn;
    for (int slot = 0; slot < int(banner.available_badge_slots()); ++slot)
        for (const auto& badge : banner.badges()) {
            if (badge.slot() != slot) continue;
            for (const auto* status : achievements)
                if (status->achievement_status_id() == badge.achievement_status_id())
                    if (const auto known = _badgePictures->find(status->achievement().id());
                        known != _badgePictures->end())
                        worn.push_back({known->second.UISprite, status->level_reached()});
        }
    _badges->Show<Picture>(worn.size(), [&](Picture& picture, size_t i) {
        picture.SetStyle("chit " + UI::RarityColors::Frame(worn[i].level));
        picture.SetIcon(worn[i].icon);
    });
}

}  // namespace Orvex
