#pragma once

#include <memory>
#include <optional>

#include "engine/render/Image.h"

namespace Engine {

// Reads the pictures and the sound of a film file, about in the order of their time. Whatever the file says,
// no other file or address is opened.
class Film {
public:
    // Null when it can't be read; the reason is then in `error`.
    static std::unique_ptr<Film> Open(const std::filesystem::path& file, std::string& error);
    ~Film();

    double Length() const;  // seconds
    glm::ivec2 Size() const;
    bool HasSound() const;

    // A picture or a bit of sound, one channel with kSampleRate values a second.
    struct Piece {
        double time = 0, end = 0;
        Image picture{};
        std::vector<float> sound{};
    };
    // The next piece, its picture in that size; none after the last. What ends before `from` is left out.
    std::optional<Piece> Read(double from, glm::ivec2 size);
    // Goes on with the picture that is seen at that time, or somewhat earlier.
    void Seek(double time);

private:
    struct Parts;
    explicit Film(std::unique_ptr<Parts> parts);
    std::unique_ptr<Parts> _parts;
};

}  // namespace Engine
