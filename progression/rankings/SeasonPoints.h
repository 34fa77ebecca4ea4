#pragma once

#include <string>

#include "engine/core/Task.h"

namespace Orvex {

class PlayerApi;

// The player's own victory points in a season, as they are shown. Asks until there is an answer.
Task<std::string> SeasonPoints(PlayerApi& players, std::string season);

}  // namespace Orvex
