/*
 * Turns the status of an achievement into what the player sees of it: title, amounts, rank, its
 * place in a sorted list, and a row. The free functions also serve the focused screen and the
 * banner editor, so that an achievement reads alike there. Show sets all that a row displays, so a
 * row can be used again for another achievement.
 */
#include "progression/profile/AchievementListItem.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/RarityVisuals.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "runtime/data/Pieces.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/quests/ObjectiveProgress.h"

namespace Orvex {

std::string AchievementTitle(const Scoped& by, const Achievement::AchievementProto& achievement) {
    const std::string &key = achievement.title_loc_key(), &title = achievement.title();
    return by.Scope().Get<PlatformAPI::LocalizationManager>().GetTextWithFallback(key.empty() ? title : key,
                                                                                  title);
}

std::string AmountIn(const Achievement::AchievementProto& achievement, int amount) {
    const auto& levels = achievement.achievement_level();
    // Level 0 decides for the whole achievement which resource it counts; without that level the
    // type is unset.
    const auto first = levels.find(0);
    const auto type = first == levels.end() ? Resource::UNSET_RESOURCE
                                            : first->second.resources_collected_objective().resource_type();
    return AmountText(type, amount);
}

static bool HasLevels(const Inventory::AchievementStatusProto& status) {
    return status.achievement().max_level() > 1;
}
std::string RankOf(const Inventory::AchievementStatusProto& status) {
    const uint32_t reached = status.level_reached();
    if (!reached) return "";
    // With a single level there is nothing to count, hence the star. Otherwise the icon goes up to
    // rank5: 7 levels reached still give that one.
    return HasLevels(status) ? "rank" + std::to_string(std::min(reached, 5u)) : "star";
}

std::vector<const Inventory::AchievementStatusProto*> SortedAchievements(const Scoped& by, SortType sort) {
    struct Entry {
        const Inventory::AchievementStatusProto* status;
        std::string title;
        float progress;  // whole levels, and how much of the next
    };
    // What a completed one counts for, however few its levels: 1 of 1 sorts by 5 plus its
    // fraction, while 2 of 4 with half of the next sorts by 2.5.
    constexpr float kComplete = 5;
    std::vector<Entry> entries;
    for (const auto& status :
         by.Scope().Get<PlayerInventoryUpdate>().Held().All<Inventory::AchievementStatusProto>())
        entries.push_back(
            {&status, AchievementTitle(by, status.achievement()),
             (status.level_reached() >= status.achievement().max_level() ? kComplete
                                                                         : float(status.level_reached())) +
                 ProgressOf(status).Fraction()});
    // The title comes first, and the sorts below are stable, so those that tie there stay in the
    // order of the alphabet.
    std::ranges::stable_sort(entries, {}, &Entry::title);
    if (sort == SortType::Progress) std::ranges::stable_sort(entries, std::greater(), &Entry::progress);
    // False sorts before true, so those with a season come first.
    if (sort == SortType::Seasonal)
        std::ranges::stable_sort(
            entries, {}, [](const Entry& entry) { return entry.status->achievement().season_id().empty(); });
    // Here too false comes first: whatever has a level reached stands before the rest.
    if (sort == SortType::Reached)
        std::ranges::stable_sort(entries, {},
                                 [](const Entry& entry) { return !entry.status->level_reached(); });
    std::vector<const Inventory::AchievementStatusProto*> all;
    for (const Entry& entry : entries) all.push_back(entry.status);
    return all;
}

void AchievementListItem::Show(const Inventory::AchievementStatusProto& status, bool isPicked) {
    const auto& achievement = status.achievement();
    const uint32_t reached = status.level_reached();
    // Handlers ask for Id only when the row is tapped, so it must change along with what is shown.
    _id = status.achievement_status_id();
    _title->SetText(AchievementTitle(*this, achievement));
    const auto badge = _badges->find(achievement.id());
    _badge->SetIcon(badge == _badges->end() ? "trophy" : badge->second.UISprite);
    _badge->SetAlpha(reached ? 1 : 0.45f);
    _picked->Show(isPicked);
    _rank->Show(reached > 0);
    _rank->SetIcon(RankOf(status));
    // Keeps the cast within the enum: further levels stay at the colour of the highest rarity.
    const auto rarity = Rarity::Rarity(std::min<uint32_t>(reached, Rarity::LEGENDARY));
    _rank->SetColor(UI::RarityColors::GetRarityColor(*Ui::In(Scope()).theme, rarity));
    const ObjectiveProgress progress = ProgressOf(status);
    _progress->Show(HasLevels(status));
    _meter->Show(HasLevels(status));
    _progress->SetValue(progress.Fraction());
    _meter->SetText(AmountIn(achievement, progress.Current) + " / " + AmountIn(achievement, progress.Goal));
}

}  // namespace Orvex
