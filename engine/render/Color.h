#pragma once

#include <glm/vec4.hpp>

#include <cstdint>
#include <optional>
#include <string_view>

namespace Engine {

// Red, green, blue and alpha from 0 to 1, alpha not multiplied in.
using Color = glm::vec4;

constexpr Color Rgb(uint32_t rrggbb, float alpha = 1.f) {
    return {float(rrggbb >> 16 & 255) / 255.f, float(rrggbb >> 8 & 255) / 255.f, float(rrggbb & 255) / 255.f,
            alpha};
}

inline constexpr Color kWhite{1.f, 1.f, 1.f, 1.f};
inline constexpr Color kBlack{0.f, 0.f, 0.f, 1.f};
inline constexpr Color kClear{0.f, 0.f, 0.f, 0.f};

// "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a common name ("red").
std::optional<Color> ParseColor(std::string_view text);

// Four bytes, red first.
uint32_t PackColor(const Color& color);

}  // namespace Engine
