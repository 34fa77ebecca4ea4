#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct hb_font_t;

namespace Engine {

// A glyph or icon as pixels. `offset` leads from the origin on the baseline to the top left pixel, y
// downwards.
struct GlyphBitmap {
    glm::ivec2 size{0, 0}, offset{0, 0};
    bool colored = false;  // four bytes a pixel, alpha multiplied in; else one: how much is covered
    std::vector<uint8_t> pixels;
};

// One face of the fonts installed. Faces are loaded once and stay. Main thread only.
class Font {
public:
    // The nearest face there is: never null. Without any font installed text takes room and shows nothing.
    static const Font* Find(std::string_view family, bool bold, bool italic);
    // This face or the system's best for a character that it lacks.
    const Font* For(char32_t character) const;

    // For a size of 1.
    float Ascent() const { return _ascent; }
    float LineHeight() const { return _lineHeight; }

    // Scaled to kShaperUnits a size of 1.
    static constexpr int kShaperUnits = 1 << 16;
    hb_font_t* Shaper() const { return _shaper; }

    // `size` in pixels, `shift` moves the glyph to the right by a part of a pixel, `outline` widens it.
    void Draw(uint32_t glyph, float size, float shift, float outline, GlyphBitmap& to) const;

    ~Font();

private:
    struct Face;
    Font(const std::string& file, int index, bool bold, bool italic);

    static const Font* Load(const std::string& file, int index, bool bold, bool italic);

    hb_font_t* _shaper = nullptr;
    std::unique_ptr<Face> _face;
    float _ascent = 0.9f, _lineHeight = 1.2f;
    bool _bold, _italic;
};

}  // namespace Engine
