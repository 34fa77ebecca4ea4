#pragma once

#include <array>
#include <string>

#include "engine/text/DateTime.h"
#include "protocol/Forward.h"

namespace Orvex {

// In how many games a player may be at once, and what each costs but the first.
inline constexpr int kMostPrivateGames = 10, kPrivateGamePrice = 50;

enum class GamePhase { Invited, Pending, Running, Ended };
GamePhase PhaseOf(const Event::PrivateGameClientProto& game, bool isInvited, int64_t now);

// From 0; -1 for whoever doesn't play. The server puts the best first.
int PlaceOf(const Event::PrivateGameClientProto& game, const std::string& playerId);

// What players are praised for beside their place.
struct Milestone {
    const char *icon, *text;
    int (*of)(const Event::PrivateGamePlayerRecordProto& record);
};
extern const std::array<Milestone, 5> kMilestones;
// Who has done most of it, the better placed among equals; null without players.
const Event::PrivateGamePlayerRecordProto* LeaderIn(const Event::PrivateGameClientProto& game,
                                                    const Milestone& milestone);

struct DateRange {
    DateTime first, last;
    bool IsEmpty() const { return last < first; }
};
// On which days of the player's calendar a game may begin and end: seasons close without them.
struct GameCalendar {
    int minDays = 1, maxDays = 1, daysBeforeSeasonEnd = 0;
    DateTime seasonEnd;

    DateRange Starts(DateTime today) const;
    DateRange Ends(DateTime start) const;
};

}  // namespace Orvex
