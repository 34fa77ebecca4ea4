#pragma once

#include <cstdint>
#include <glm/vec2.hpp>

#include "engine/core/Names.h"

namespace Engine {
class Camera;
class SceneRenderer;
}  // namespace Engine

namespace Sightframe {
using namespace Engine;

// How the screen is held; where its left side was when it stood upright.
enum class ScreenOrientation : uint8_t {
    Unknown,
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight
};

// What a picture of the camera has to fill, in pixels.
struct Viewport {
    glm::ivec2 size;
    ScreenOrientation orientation = ScreenOrientation::Portrait;

    static Viewport Of(const SceneRenderer& screen);
    static Viewport Of(const Camera& camera);
};

}  // namespace Sightframe
