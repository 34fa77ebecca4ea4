#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Engine {

// Pixels in memory: red, green, blue, alpha, a byte each; the top row first.
struct Image {
    static constexpr int kMaxSide = 8192;

    glm::ivec2 size{0, 0};
    std::vector<uint8_t> pixels;

    Image() = default;
    explicit Image(glm::ivec2 size) : size(size), pixels(size_t(size.x) * size_t(size.y) * 4) {}

    uint8_t* At(int x, int y) { return &pixels[(size_t(y) * size.x + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * size.x + x) * 4]; }

    // PNG or JPEG. A broken or oversized picture gives none, and the reason in `error`.
    static std::optional<Image> Decode(std::span<const uint8_t> bytes, std::string& error);
    static std::optional<Image> Load(const std::filesystem::path& file, std::string& error);

    std::vector<uint8_t> EncodePng() const;
    std::vector<uint8_t> EncodeTga() const;
    bool SavePng(const std::filesystem::path& file) const;
};

}  // namespace Engine
