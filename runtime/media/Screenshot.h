#pragma once

#include <glm/vec2.hpp>

#include <filesystem>
#include <functional>

#include "engine/core/Owner.h"

namespace Engine {
class Texture;
}

namespace Orvex {

// Saves what `draw` draws, twice as large as the screen, under a new name among the pictures of `desktop`.
// Returns the file; none after a failure.
std::filesystem::path TakeScreenshot(const std::filesystem::path& desktop, glm::ivec2 screen,
                                     const std::function<void(Texture&)>& draw);

}  // namespace Orvex
