/*
 * Turns the season numbers from the server into cells: Of picks the stats that have a score, words
 * them and sorts them by rank, AddZeros appends the others, and Show draws one result. All three
 * go by the static table in All. A result points to its entry there, so a stat can be recognised
 * by its address.
 */
#include "progression/season/StatCell.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "runtime/data/Pieces.h"
#include "services/player/IPlayer.h"

namespace Orvex {

Rank Rank::Of(double percentile) {
    static constexpr Rank kRanks[] = {{10, "gold", "A15B2B975BECAE8C315E9BF80E0EF661"},  // "Top {0}%"
                                      {25, "silver", "8AA4EEDBD5458795CDDBB090DFBCACFF"},
                                      {50, "bronze", "543C763AB25E52FE7D5F508263023DDF"}};
    // The fraction is cut off before the subtraction, so 89 and 89.9 both give 11. The clamp turns
    // 100 into top 1 and -3 into top 99.
    const int top = std::clamp(100 - int(percentile), 1, 99);
    // The ranks must stay in rising order, as the first that fits wins: 11 misses gold at 10 and
    // becomes silver, 51 gets no medal. The loop works on a copy, so top can be overwritten.
    for (Rank rank : kRanks)
        if (top <= rank.top) return rank.top = top, rank;
    return {top};
}

static constexpr const char *kWay = "PACE_WALKED", *kCards = "RESOURCE_CARDS_COLLECTED",
                            *kOutposts = "OUTPOST_BUILT", *kExplorerPoints = "EP_COLLECTED";
static constexpr const char* kResources[] = {"GRAIN_COLLECTED", "LUMBER_COLLECTED", "WOOL_COLLECTED",
                                             "BRICK_COLLECTED", "ORE_COLLECTED"};

std::span<const StatCell::Stat> StatCell::All() {
    static constexpr Stat kAll[] = {{"VP_GAINED", "vp", "Victory points"},
                                    {kWay, "steps", "Walked"},
                                    {"CONTRIBUTIONS_MADE", "hammer", "Contributions"},
                                    {"MINIGAME_PLAYED", "dice5", "Dice games"},
                                    {"MAP_OBJECT_REVEALED", "grow", "Shrubs searched"},
                                    {"QUESTS_COMPLETED", "quest", "Quests done"},
                                    {"SETTLEMENT_DISCOVERED", "townHall", "Settlements found"},
                                    {"RESOURCE_CENTER_DISCOVERED", "harvest", "Resource centers found"},
                                    {kOutposts, "outpost", "Outposts built"},
                                    {"PARKPLAY_TILES_POPPED", "park", "Park tiles"},
                                    {kCards, "cards", "Resource cards"},
                                    {kExplorerPoints, "explorerPoint", "Explorer points"}};
    return kAll;
}

std::vector<StatCell::Result> StatCell::Of(const Rpc::GetPlayerSeasonStatsResponseProto& stats,
                                           bool hasExplorerPoints) {
    const auto scoreOf = [&](std::string_view name) {
        const auto score = stats.scores().find(std::string(name));
        return score == stats.scores().end() ? uint64_t(0) : score->second;
    };
    std::vector<Result> results;
    for (const Stat& stat : All()) {
        if (stat.score == kExplorerPoints && !hasExplorerPoints) continue;
        uint64_t score = scoreOf(stat.score);
        // Each resource is divided by itself, so leftovers of different kinds never make a card
        // together. At 100 pieces a card, 250 grain and 150 ore give 2 + 1 = 3.
        if (stat.score == kCards)
            for (const char* resource : kResources) score += scoreOf(resource) / kPiecesPerCard;
        // Checked only after the resources were added, or cards made of pieces alone would be
        // dropped.
        if (!score) continue;
        // Without a percentile a stat counts as 0, which is top 99 and no medal.
        const auto place =
            std::ranges::find(stats.percentile(), stat.score, [](const auto& entry) { return entry.key(); });
        results.push_back(
            {&stat, stat.score == kWay ? Format("{0:0.#} km", double(score) / 1000) : Format("{0:N0}", score),
             Rank::Of(place == stats.percentile().end() ? 0 : place->value())});
    }
    // Stable, so that equal ranks keep the order of the table.
    std::ranges::stable_sort(results, {}, [](const Result& result) { return result.rank.top; });
    return results;
}

void StatCell::AddZeros(std::vector<Result>& results, bool hasExplorerPoints) {
    // Compares addresses, not names. The empty rank means no medal.
    for (const Stat& stat : All())
        if ((hasExplorerPoints || stat.score != kExplorerPoints) &&
            !std::ranges::count(results, &stat, &Result::stat))
            results.push_back({&stat, "0", {}});
}

void StatCell::Show(const Result& result) {
    const Theme& theme = *Ui::In(Scope()).theme;
    const auto faction =
        result.stat->score == kOutposts ? _playerApi->PlayerFaction() : Faction::UNSET_FACTION;
    _icon->SetIcon(result.stat->icon);
    _icon->SetColor(faction ? UI::FactionColors::Get(theme, faction)
                            : theme.FindColor("text").value_or(kBlack));
    _title->SetTextKey(result.stat->title);
    _amount->SetText(result.amount);
    _reward->Show(result.reward > 0);
    _reward->SetText(Format("+{0}", result.reward));
    // Both parts are also hidden explicitly, so a cell that showed a medal before loses it with
    // the next result.
    const bool hasMedal = *result.rank.name;
    _medal->Show(hasMedal);
    _rank->Show(hasMedal);
    if (!hasMedal) return;
    _medal->SetColor(theme.FindColor(result.rank.color).value_or(kWhite));
    _rank->SetText(_texts->Format(result.rank.name, result.rank.top));
}

}  // namespace Orvex
