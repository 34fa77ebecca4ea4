#pragma once

namespace Orvex {

// The player takes part in another season, and everything of theirs is in place.
struct SeasonJoined {};

}  // namespace Orvex
