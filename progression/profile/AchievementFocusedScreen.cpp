/*
 * Shows one achievement at a time, and lets its badge be worn on the banner or taken off again.
 * Gather gives the ids in the order of the player's list; Fill draws the card for an id, Tell puts
 * together what is said about it, and Act changes the banner and sends it. Only ids go between
 * these steps: Fill and Tell look the status up in the inventory each time, so they keep no state
 * that could grow old.
 */
#include "app/widgets/RarityVisuals.h"
#include "economy/Goods.h"
#include "economy/Showcase.h"
#include "economy/rewards/Gifts.h"
#include "engine/device/StoredSettings.h"
#include "progression/profile/AchievementListItem.h"
#include "progression/profile/AchievementsTabUI.h"
#include "progression/profile/BannerEditorUI.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/quests/ObjectiveProgress.h"

namespace Orvex {

using Achievement::AchievementRewardProto;
using Inventory::AchievementStatusProto;

// Room that a level may bring.
static constexpr struct {
    // A getter of the reward, so that TellReward can go through the kinds of room in one loop.
    uint32_t (AchievementRewardProto::*room)() const;
    const char *icon, *text;
} kRooms[] = {
    {&AchievementRewardProto::resource_space, "crate", "Room for resource cards: +{0}"},
    {&AchievementRewardProto::card_space, "cards", "Room for cards: +{0}"},
    {&AchievementRewardProto::quest_space, "quest", "Room for quests: +{0}"},
    {&AchievementRewardProto::badge_space, "badge", "Room for badges: +{0}"},
    {&AchievementRewardProto::road_space, "road", "Room for roads: +{0}"},
    {&AchievementRewardProto::minigame_card_space, "dice5", "Room for dice games: +{0}"},
};

// One achievement after the other: the way through its levels, what they bring, and its badge for the banner.
class AchievementFocusedScreen : public Exhibition {
    std::string Title() const override { return "Achievements"; }
    ZoomSounds Sounds() const override {
        return {"pp_profile_achievement_preview", "pp_profile_achievement_return"};
    }

    std::vector<std::string> Gather(const std::string&) override {
        std::vector<std::string> ids;
        // The same key that AchievementsTabUI hands to its sort picker. The number is cast as it
        // stands, so the order of SortType matters: 2 is Seasonal.
        const auto sort = SortType(_settings->GetInt("AchievementSortPref"));
        for (const auto* status : SortedAchievements(*this, sort))
            ids.push_back(status->achievement_status_id());
        return ids;
    }
    // An id that the inventory doesn't hold gives an empty status and not null, so that the
    // callers need no check; it reads as no level reached.
    const AchievementStatusProto& Find(const std::string& id) const {
        const auto* status = _inventory->Held().Find<AchievementStatusProto>(id);
        return status ? *status : AchievementStatusProto::default_instance();
    }

    void Fill(CardView& view, const std::string& id) override {
        const AchievementStatusProto& status = Find(id);
        const auto badge = _badges->find(status.achievement().id());
        view.Show({.id = id,
                   .title = AchievementTitle(*this, status.achievement()),
                   .picture = badge == _badges->end() ? "trophy" : badge->second.UISprite,
                   .style = "art symbol",
                   .frame = "frame " + UI::RarityColors::Frame(status.level_reached()),
                   .rank = RankOf(status)});
    }

    Exhibit Tell(const std::string& id) override {
        const AchievementStatusProto& status = Find(id);
        const auto& achievement = status.achievement();
        Exhibit exhibit{.title = AchievementTitle(*this, achievement)};
        const std::string &key = achievement.description_loc_key(), &text = achievement.description();
        // Without a key the plain text serves as the key too, and it is what remains if no
        // translation is found.
        exhibit.text = _texts->GetTextWithFallback(key.empty() ? text : key, text);
        TellLevels(status, exhibit);
        if (const AchievementRewardProto* reward = ShownReward(status)) TellReward(*reward, exhibit);
        const Badge::BannerProto banner = ChosenBanner(*this);
        const bool hasBanner =
            Scope().Get<GameMasterTemplateUpdate>().IsFeatureEnabled(FeatureFlags::ACHIEVEMENTS_V2);
        // No action is offered before the first level is reached, nor while the feature is off.
        if (!status.level_reached() || !hasBanner) return exhibit;
        const bool isWorn = IsWorn(banner, id);
        exhibit.action = Text(isWorn ? "Take it off the banner" : "Wear it on your banner");
        // Only putting a badge on needs a free slot. With 3 badges in 3 slots, a fourth gets this
        // notice, while one of the three can still be taken off.
        if (!isWorn && banner.badges_size() >= int(banner.available_badge_slots()))
            exhibit.notice = Text("There is no room for another badge.");
        return exhibit;
    }
    // What is done, what comes next, and what lies beyond.
    void TellLevels(const AchievementStatusProto& status, Exhibit& exhibit) const {
        // A protobuf map has no fixed order, so the goals are sorted by level here first.
        std::map<uint32_t, int> goals;
        // Levels count from 0, and those from max_level on are left out. A max_level of 0 is taken
        // as 1, so that the first level still shows.
        for (const auto& [i, level] : status.achievement().achievement_level())
            if (i < std::max(status.achievement().max_level(), 1u)) goals[i] = ProgressOf(level).Goal;
        for (const auto& [i, goal] : goals) {
            const bool isDone = i < status.level_reached();
            // Stands only before the goal of the shown level. With goals of 10, 50 and 100, one
            // level reached, 23 done and level 1 shown, the lines are 10, 23 / 50 and 100.
            const std::string now = AmountIn(status.achievement(), ProgressOf(status).Current) + " / ";
            // An open level wears the rank it would bring: level 1 gets rank2, and from level 4 on
            // it stays at rank5.
            exhibit.facts.push_back(
                {isDone ? "check" : "rank" + std::to_string(std::min(i + 1, 5u)),
                 (i == ShownLevel(status) && !isDone ? now : "") + AmountIn(status.achievement(), goal)});
        }
    }
    void TellReward(const AchievementRewardProto& reward, Exhibit& exhibit) {
        // A package that isn't found adds no gifts, but the room below is still listed.
        if (const auto* loot = _harvest->FindLootPackage(reward.loot_package_id()))
            for (const Gift& gift : GiftsOf(Scope(), *loot))
                exhibit.contents.push_back({gift.icon, "+" + gift.text});
        for (const auto& [room, icon, text] : kRooms)
            if (const uint32_t more = (reward.*room)())
                exhibit.contents.push_back({icon, _texts->Format(text, more)});
    }

    Task<BasePlatformApiResponse> Act(const std::string& id, int) override {
        // Starts from the banner chosen last, even if that is still on its way, so that a second
        // change made soon after doesn't undo the first.
        Badge::BannerProto banner = ChosenBanner(*this);
        // Looks for the badge in the same way as IsWorn, so it does what the text of the action in
        // Tell says.
        ToggleBadge(banner, id);
        return SendBanner(*this, std::move(banner));
    }
    std::string Refusal(const BasePlatformApiResponse&) const override {
        return Text("That didn't work. Nothing is lost: please try again.");
    }

    Inject<BadgeSpriteMappings> _badges;
    Inject<HarvestApi> _harvest;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<StoredSettings> _settings;
};
static const ExhibitedIn<AchievementFocusedScreen> kRow{kAchievement};

}  // namespace Orvex
