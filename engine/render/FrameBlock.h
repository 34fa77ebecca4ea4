#pragma once

#include <glm/mat4x4.hpp>

namespace Engine {

// What all shaders share while one camera draws.
struct FrameBlock {
    glm::mat4 viewProjection{1}, shadowMatrix{1};
    glm::vec4 cameraPosition{0}, lightDirection{0}, lightColor{0}, ambientSky{0}, ambientGround{0};
    glm::vec4 fogColor{0};  // alpha: how much of it the farthest gets
    glm::vec4 fogRange{0};  // start, 1 / depth
    glm::vec4 shadow{0};    // strength, offset along the normal, size of a texel
    glm::vec4 time{0};      // seconds of game time

    static constexpr const char* kSource = R"(
layout(std140) uniform Frame {
    mat4 viewProjection, shadowMatrix;
    vec4 cameraPosition, lightDirection, lightColor, ambientSky, ambientGround;
    vec4 fogColor, fogRange, shadow, time;
};
)";
};

}  // namespace Engine
