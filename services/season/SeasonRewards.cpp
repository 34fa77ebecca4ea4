/*
 * Picks values from the season-end settings, each by a full scan, so the order of the entries
 * there doesn't matter.
 */
#include "services/season/SeasonRewards.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/Card.pb.h"

namespace Orvex {

float CountdownMinigameMultiplier(const Gmt::SeasonEndSettings& settings, double hoursLeft) {
    std::pair<uint32_t, float> nearest{UINT32_MAX, 1.f};
    // Looks for the smallest hour mark still above the time left. With marks at 1, 3 and 6, 2.5
    // hours take the mark at 3, and exactly 3 hours take the one at 6. Above all marks it stays at
    // 1.
    for (const auto& [hours, multiplier] : settings.countdown_minigame_multiplier())
        if (hours > hoursLeft && hours < nearest.first) nearest = {hours, multiplier};
    return nearest.second;
}

const Gmt::SeasonStatThreshold* FindSeasonStatThreshold(const Gmt::SeasonEndSettings& settings,
                                                        double percentile) {
    // Better than 93.7 percent gives place 7, and of bands at 5, 10 and 25 the one at 10 is
    // chosen.
    const int place = std::clamp(100 - int(percentile), 1, 99);
    const Gmt::SeasonStatThreshold* best = nullptr;
    for (const Gmt::SeasonStatThreshold& threshold : settings.season_stat_thresholds())
        if (threshold.min_percentile() >= place &&
            (!best || threshold.min_percentile() < best->min_percentile()))
            best = &threshold;
    return best;
}

bool IsTransferable(const Card::CardProto& card, std::string_view types) {
    const std::string& own = Card::CardType_Name(card.type());
    // Names must match whole and exactly, so a space after a comma would spoil the match.
    return std::ranges::any_of(std::views::split(types, ','),
                               [&](const auto& type) { return std::ranges::equal(type, own); });
}

}  // namespace Orvex
