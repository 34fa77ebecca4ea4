#pragma once

#include "world/effects/Effects.h"

namespace Orvex {

// Rockets rise from around a place and burst above it. A settlement joins in with a fanfare of its own,
// unless the player is about to choose more land.
struct FireworksCelebrate {
    glm::vec3 over{0};
};
Task<> Play(Effects& stage, FireworksCelebrate fireworks);

}  // namespace Orvex
