#pragma once

#include <glm/vec2.hpp>

#include <filesystem>
#include <functional>

#include "engine/core/Owner.h"

namespace Engine {
class Texture;
}

namespace Orvex {

struct ScreenshotSettings {
    int Size = 2;  // times that of the screen: 1, 2, 4 or 8
    std::string NamePrefix = "Corvane";
};

// Saves what `draw` draws under a new name among the pictures of `desktop`. Returns the file; none after a
// failure.
std::filesystem::path TakeScreenshot(const std::filesystem::path& desktop, glm::ivec2 screen,
                                     const std::function<void(Texture&)>& draw,
                                     const ScreenshotSettings& settings = {});

}  // namespace Orvex
