/*
 * Asks PlayerApi for faction scores and builds Standings from them once FreshUntil lies ahead of
 * the clock, or after five seconds from whatever is there.
 */
#include "progression/season/FinalStandings.h"

#include "engine/core/FrameLoop.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static Task<Standings> Answered(Scoped& asker, const ScoreResponse& scores) {
    constexpr double kLongest = 5;
    // A reference, so the condition below reads the running clock, while patience is fixed: asked
    // at 100, it gives up past 105.
    const double& now = asker.Loop().clock.realTime;
    const double patience = now + kLongest;
    co_await Until([&] { return scores.FreshUntil > now || now > patience; });
    co_return Standings(scores);
}

Task<Standings> CurrentStandings(Scoped& asker, LeaderboardRankingType where, std::string regionId,
                                 std::string seasonId) {
    return Answered(asker, asker.Scope().Get<PlayerApi>().GetFactionScores(where, regionId, seasonId));
}

Task<Standings> FinalStandings(Scoped& asker, LeaderboardRankingType where, std::string regionId,
                               std::string seasonId) {
    auto& players = asker.Scope().Get<PlayerApi>();
    ScoreResponse& scores = players.GetFactionScores(where, regionId, seasonId);
    if (scores.FreshUntil > asker.Loop().clock.realTime) {
        // With 0 here, Answered cannot accept the stored stamp and waits for a new one.
        scores.FreshUntil = 0;
        players.GetFactionScores(where, regionId, seasonId);
    }
    return Answered(asker, scores);
}

}  // namespace Orvex
