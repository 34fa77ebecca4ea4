/*
 * Turns colour text into floats and floats into packed bytes. Names are tried first; otherwise a #
 * and hex digits are needed, and their count decides how the number is split.
 */
#include "engine/render/Color.h"

#include <charconv>

namespace Engine {

std::optional<Color> ParseColor(std::string_view text) {
    static constexpr std::pair<std::string_view, uint32_t> kNames[] = {
        {"black", 0x000000}, {"white", 0xFFFFFF},  {"red", 0xFF0000},    {"green", 0x008000},
        {"blue", 0x0000FF},  {"yellow", 0xFFFF00}, {"orange", 0xFF8000}, {"purple", 0xA020F0},
        {"grey", 0x808080},  {"gray", 0x808080},   {"cyan", 0x00FFFF},   {"magenta", 0xFF00FF},
        {"brown", 0xA52A2A}, {"lime", 0x00FF00},   {"silver", 0xC0C0C0}, {"navy", 0x000080},
        {"teal", 0x008080},  {"maroon", 0x800000}, {"olive", 0x808000},  {"lightblue", 0xADD8E6},
    };
    for (auto& [name, value] : kNames)
        if (name == text) return Rgb(value);
    if (text.empty() || text[0] != '#') return std::nullopt;
    text.remove_prefix(1);
    uint32_t value = 0;
    // Parsing stops at the first character that is no hex digit, so the end is checked too:
    // "#12zz" would else pass as 0x12.
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if (text.size() == 6) return Rgb(value);
    if (text.size() == 8) return Rgb(value >> 8, float(value & 255) / 255.f);
    // Dividing by 15 makes f full: "#f80" gives 1, 8/15 and 0.
    auto digit = [&](int shift) { return float(value >> shift & 15) / 15.f; };
    if (text.size() == 3) return Color{digit(8), digit(4), digit(0), 1.f};
    if (text.size() == 4) return Color{digit(12), digit(8), digit(4), digit(0)};
    return std::nullopt;
}

uint32_t PackColor(const Color& color) {
    // The added half rounds to the nearest byte: 0.5 gives 127.5 + 0.5 = 128.
    glm::uvec4 bytes(glm::clamp(color, 0.f, 1.f) * 255.f + 0.5f);
    return bytes.r | bytes.g << 8 | bytes.b << 16 | bytes.a << 24;
}

}  // namespace Engine
