#pragma once

namespace Orvex {

// The steps in which the map of the world grows: from 16, all of it, to 1.
namespace MapZoom {

inline constexpr int kSteps = 16;
inline constexpr float kScales[kSteps] = {4096, 2048, 1024, 512, 256,  128,   64,   32,
                                          16,   8,    4,    2,   1.5f, 1.25f, 1.1f, 1};
inline constexpr float kMin = 1, kMax = 4096;

constexpr float ScaleOf(int step) { return kScales[step - 1]; }
// The step for any scale in between.
constexpr int StepOf(float scale) {
    int step = kSteps;
    while (step > 1 && scale >= ScaleOf(step - 1)) --step;
    return step;
}

}  // namespace MapZoom

}  // namespace Orvex
