#pragma once

#include <memory>
#include <span>

#include "engine/render/Image.h"

namespace Engine {

// Makes a film file (MP4) of pictures and sound.
class FilmWriter {
public:
    // Null when the file can't be made; the reason is then in `error`. Odd sides lose their last pixel.
    static std::unique_ptr<FilmWriter> Create(const std::filesystem::path& file, glm::ivec2 size,
                                              int picturesPerSecond, std::string& error);
    ~FilmWriter();

    // The next picture, of any size, and the next sound: one channel with kSampleRate values a second.
    void Add(const Image& picture);
    void Add(std::span<const float> sound);
    // False when something couldn't be written.
    bool Finish();

private:
    struct Parts;
    explicit FilmWriter(std::unique_ptr<Parts> parts);
    std::unique_ptr<Parts> _parts;
};

}  // namespace Engine
