#pragma once

#include <cstdint>

namespace Engine {

// Game time is scaled and stops with it; real time goes on. Seconds since the start.
struct Clock {
    float GameTime() const { return static_cast<float>(gameTime); }

    double gameTime = 0;
    double realTime = 0;
    float delta = 0;        // game time of this frame
    float realDelta = 0;    // real time of this frame
    float smoothDelta = 0;  // delta without the jumps of single frames
    float scale = 1;
    float fixedStep = 0.02f;
    int64_t frame = 0;
};

}  // namespace Engine
