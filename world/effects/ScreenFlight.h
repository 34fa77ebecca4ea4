#pragma once

#include "engine/ui/Canvas.h"
#include "world/effects/Effects.h"

namespace Orvex {

// Something small that flies over the screen to a counter, smoothly through a point on its way.
struct ScreenFlight {
    std::string icon, mark = {};  // the second small and in front
    float size = 160;
    glm::vec2 start{0.5f, 0.5f}, middle{0.35f, 0.62f}, control{0.14f, 0.1f};  // from 0 to 1
    float seconds = 1;
    FlightTarget to;
    std::function<void(float)> step = {};  // with its age
};
Task<> Fly(Effects& stage, ScreenFlight flight);

}  // namespace Orvex
