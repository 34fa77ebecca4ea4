#include "engine/render/Image.h"

#include <fstream>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace Engine {

std::optional<Image> Image::Decode(std::span<const uint8_t> bytes, std::string& error) {
    int length = int(std::min<size_t>(bytes.size(), INT32_MAX)), channels = 0;
    glm::ivec2 size;
    if (!stbi_info_from_memory(bytes.data(), length, &size.x, &size.y, &channels)) {
        error = "not a PNG or JPEG picture";
        return std::nullopt;
    }
    if (size.x < 1 || size.y < 1 || size.x > kMaxSide || size.y > kMaxSide) {
        error = "a picture of " + std::to_string(size.x) + " x " + std::to_string(size.y) + " is too large";
        return std::nullopt;
    }
    std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(bytes.data(), length, &size.x, &size.y, &channels, 4), stbi_image_free);
    if (!pixels) {
        error = std::string("broken picture: ") + stbi_failure_reason();
        return std::nullopt;
    }
    Image image(size);
    memcpy(image.pixels.data(), pixels.get(), image.pixels.size());
    return image;
}

std::optional<Image> Image::Load(const std::filesystem::path& file, std::string& error) {
    std::ifstream stream(file, std::ios::binary);
    std::vector<uint8_t> bytes{std::istreambuf_iterator<char>(stream), {}};
    std::optional<Image> image;
    if (stream)
        image = Decode(bytes, error);
    else
        error = "cannot be read";
    if (!image) error = file.string() + ": " + error;
    return image;
}

static void Append(void* to, void* data, int length) {
    auto& bytes = *static_cast<std::vector<uint8_t>*>(to);
    bytes.insert(bytes.end(), static_cast<uint8_t*>(data), static_cast<uint8_t*>(data) + length);
}

std::vector<uint8_t> Image::EncodePng() const {
    std::vector<uint8_t> bytes;
    stbi_write_png_to_func(Append, &bytes, size.x, size.y, 4, pixels.data(), size.x * 4);
    return bytes;
}

std::vector<uint8_t> Image::EncodeTga() const {
    std::vector<uint8_t> bytes;
    stbi_write_tga_to_func(Append, &bytes, size.x, size.y, 4, pixels.data());
    return bytes;
}

bool Image::SavePng(const std::filesystem::path& file) const {
    std::vector<uint8_t> bytes = EncodePng();
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    stream.close();
    return !bytes.empty() && stream.good();
}

}  // namespace Engine
