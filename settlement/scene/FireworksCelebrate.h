#pragma once

#include "world/effects/Effects.h"

namespace Orvex {

// Rockets rise from around a place and burst above it.
struct FireworksCelebrate {
    glm::vec3 over{0};
    bool hasFanfare = true;  // an open settlement joins in with one of its own
};
Task<> Play(Effects& stage, FireworksCelebrate fireworks);

}  // namespace Orvex
