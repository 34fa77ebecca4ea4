#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/player/Standings.h"

namespace Orvex {

enum class LeaderboardRankingType : int32_t;

// How the factions stand, as the server has said in the last minutes. Without an answer it is what is known.
Task<Standings> CurrentStandings(Scoped& asker, LeaderboardRankingType where, std::string regionId,
                                 std::string seasonId);
// How a season ended: the last minutes count, so it is asked anew.
Task<Standings> FinalStandings(Scoped& asker, LeaderboardRankingType where, std::string regionId,
                               std::string seasonId);

}  // namespace Orvex
