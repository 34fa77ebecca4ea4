/*
 * Shows a banner's cloth in the faction's colour and the badges on it. A badge picture is found in
 * three steps: from slot to badge, from badge to achievement status, from status to an entry of
 * _badgePictures. Where a step finds nothing, the place stays empty.
 */
#include "avatar/banner/BannerContainer.h"

#include "app/widgets/RarityVisuals.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

const std::string& BannerContainer::PictureOf(const BannerCustomizationMappings& patterns,
                                              const std::string& id, Faction::FactionColor faction) {
    auto pattern = patterns.find(id);
    // This entry has to exist, as the result is used without another check.
    if (pattern == patterns.end()) pattern = patterns.find("BANNERDEFAULT");
    const auto& [blue, red, yellow] = pattern->second;
    // UNSET_FACTION ends up with blue, which Show then makes pale.
    return faction == Faction::RED ? red : faction == Faction::YELLOW ? yellow : blue;
}

void BannerContainer::Show(const Badge::BannerProto& banner, Faction::FactionColor faction,
                           std::span<const Inventory::AchievementStatusProto* const> achievements) {
    _cloth->SetIcon(PictureOf(*_patterns, banner.active_pattern_id(), faction));
    _cloth->SetAlpha(faction == Faction::UNSET_FACTION ? 0.4f : 1);

    // Those without a badge keep their room.
    const size_t places = std::min<size_t>(banner.available_badge_slots(), kPlaces);
    // Each picture is made invisible first, so the early returns below leave an empty place.
    _badges->Show<Picture>(places, [&](Picture& picture, size_t slot) {
        picture.SetStyle("chit");
        picture.SetAlpha(0);
        // Matched by slot number, not by order: badges in 0 and 2 leave 1 empty.
        const auto badge = std::ranges::find(banner.badges(), int(slot), &Badge::BadgeItemProto::slot);
        if (badge == banner.badges().end()) return;
        const auto status = std::ranges::find(achievements, badge->achievement_status_id(),
                                              &Inventory::AchievementStatusProto::achievement_status_id);
        if (status == achievements.end()) return;
        const auto known = _badgePictures->find((*status)->achievement().id());
        if (known == _badgePictures->end()) return;
        picture.SetStyle("chit " + UI::RarityColors::Frame((*status)->level_reached()));
        picture.SetIcon(known->second.UISprite);
        picture.SetAlpha(1);
    });
}

}  // namespace Orvex
