#include "progression/season/FinalStandings.h"

#include "engine/core/FrameLoop.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

Task<Standings> FinalStandings(Scoped& asker, LeaderboardRankingType where, std::string regionId,
                               std::string seasonId) {
    constexpr double kLongest = 5;
    auto& players = asker.Scope().Get<PlayerApi>();
    ScoreResponse& scores = players.GetFactionScores(where, regionId, seasonId);
    if (std::exchange(scores.FreshUntil, 0) > 0) players.GetFactionScores(where, regionId, seasonId);
    const double patience = asker.Loop().clock.realTime + kLongest;
    co_await Until([&] { return scores.FreshUntil > 0 || asker.Loop().clock.realTime > patience; });
    co_return Standings(scores);
}

}  // namespace Orvex
