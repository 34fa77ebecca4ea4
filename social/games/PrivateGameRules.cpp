/*
 * Works out a game's phase, the places, the leaders and the allowed dates purely from what is
 * passed in. Nothing here reads the clock or keeps state, so callers supply the current time or
 * day.
 */
#include "social/games/PrivateGameRules.h"

#include "protocol/quests/Event.pb.h"
#include "runtime/data/Pieces.h"

namespace Orvex {

using Event::PrivateGameClientProto;
using Event::PrivateGamePlayerRecordProto;

GamePhase PhaseOf(const PrivateGameClientProto& game, bool isInvited, int64_t now) {
    using enum GamePhase;
    // The end is checked first, so an unanswered invitation to a finished game counts as Ended.
    // For a start of 100 and an end of 200, a player who has joined gets Pending at 99, Running at
    // 100 and Ended at 200.
    if (now >= game.end_time()) return Ended;
    if (isInvited) return Invited;
    return now < game.start_time() ? Pending : Running;
}

int PlaceOf(const PrivateGameClientProto& game, const std::string& playerId) {
    for (int i = 0; i < game.sorted_player_records_size(); ++i)
        if (game.sorted_player_records(i).player_id() == playerId) return i;
    return -1;
}

const std::array<Milestone, 5> kMilestones{{
    {"road", "Road pieces built", [](const auto& record) { return record.roads_built(); }},
    {"trade", "Resources traded", [](const auto& record) { return WholeCards(record.resources_traded()); }},
    {"dice5", "Mini games played", [](const auto& record) { return record.minigames_played(); }},
    {"hammer", "Building contributions", [](const auto& record) { return record.contributions_made(); }},
    {"park", "Park tiles gathered", [](const auto& record) { return record.park_play_tiles_popped(); }},
}};

const PrivateGamePlayerRecordProto* LeaderIn(const PrivateGameClientProto& game, const Milestone& milestone) {
    const auto& records = game.sorted_player_records();
    // max_element keeps the first of equals, and records are sorted by place.
    const auto best = std::ranges::max_element(records, std::ranges::less(),
                                               [&](const auto& record) { return milestone.of(record); });
    return best == records.end() ? nullptr : &*best;
}

DateRange GameCalendar::Starts(DateTime today) const {
    // Leaves room for the shortest game. With a season ending on the 30th, 2 days before it and a
    // minimum of 1, the last start is the 26th.
    return {today.Date(), (seasonEnd - std::chrono::days(daysBeforeSeasonEnd + minDays + 1)).Date()};
}
DateRange GameCalendar::Ends(DateTime start) const {
    // In the same example the limit is the 27th, just what a start on the 26th needs. A later
    // start gives an empty range.
    const DateTime limit = (seasonEnd - std::chrono::days(daysBeforeSeasonEnd + 1)).Date();
    return {(start + std::chrono::days(minDays)).Date(),
            std::min((start + std::chrono::days(maxDays)).Date(), limit)};
}

}  // namespace Orvex
