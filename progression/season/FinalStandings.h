#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/player/Standings.h"

namespace Orvex {

enum class LeaderboardRankingType : int32_t;

// How a season ended. What is known may be five minutes old, and the last ones count: it is asked anew.
// Without an answer it is what is known.
Task<Standings> FinalStandings(Scoped& asker, LeaderboardRankingType where, std::string regionId,
                               std::string seasonId);

}  // namespace Orvex
