/*
 * Shows a text as a flat picture on a quad. Setting the text lays it out without wrapping, sizes
 * the quad and marks the picture as out of date. The picture is drawn later, by the first call to
 * Face() that finds a graphics context. Letters and icons are blended on the CPU into one canvas,
 * which becomes the material's texture.
 */
#include "engine/paint/TextRenderer.h"

#include "engine/paint/Icons.h"
#include "engine/paint/Sprite.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"

namespace Engine {

namespace {

constexpr float kUnitsPerSize = 0.1f;
constexpr float kLetterPixels = 48, kMostPixels = 2048;

// Colours with alpha multiplied in, until the picture is done.
struct Canvas {
    explicit Canvas(glm::ivec2 size) : size(size), pixels(size_t(size.x) * size.y) {}

    void Add(const GlyphBitmap& bitmap, glm::vec2 at, const Color& color) {
        const glm::ivec2 corner = glm::ivec2(glm::round(at)) + bitmap.offset;
        // Cuts the bitmap to the canvas: with a corner at x -3 it starts at column 3, and at 90 on
        // a canvas of 100 it keeps 10 columns at most.
        const glm::ivec2 low = glm::max(-corner, 0), high = glm::min(size - corner, bitmap.size);
        const Color ink(glm::vec3(color) * color.a, color.a);
        for (int y = low.y; y < high.y; ++y)
            for (int x = low.x; x < high.x; ++x) {
                const size_t from = size_t(y) * bitmap.size.x + x;
                const uint8_t* part = &bitmap.pixels[bitmap.colored ? from * 4 : from];
                const Color source = bitmap.colored
                                         ? Color(part[0], part[1], part[2], part[3]) / 255.f * color.a
                                         : ink * (float(*part) / 255.f);
                Color& pixel = pixels[size_t(corner.y + y) * size.x + corner.x + x];
                pixel = source + pixel * (1 - source.a);
            }
    }

    Image Finish() const {
        Image image(size);
        for (size_t i = 0; i < pixels.size(); ++i) {
            const Color& pixel = pixels[i];
            // Divides the alpha out again; the lower bound keeps clear pixels from dividing by 0.
            const uint32_t packed = PackColor({glm::vec3(pixel) / std::max(pixel.a, 1e-3f), pixel.a});
            memcpy(&image.pixels[i * 4], &packed, 4);
        }
        return image;
    }

    glm::ivec2 size;
    std::vector<Color> pixels;
};

}  // namespace

TextRenderer::TextRenderer() {
    castsShadow = solid = false;
    SetMaterial(Material::Flat());
}

void TextRenderer::SetText(std::string_view text, const TextStyle& style) {
    if (!_layout.Set(text, style)) return;
    const glm::vec2 box = _layout.PreferredSize() + 0.5f;
    _layout.SetBox(box);
    _size = box + 2 * style.outline + 0.1f * style.size;
    _mesh = _layout.Glyphs().empty() ? Mesh() : Shapes::Quad(_size * kUnitsPerSize);
    _drawn = false;
}

void TextRenderer::Face(const Camera&) {
    // Without a context `_drawn` stays as it is, so a later call can still draw.
    if (!GpuHandle::HasContext() || std::exchange(_drawn, true)) return;
    const TextStyle& style = _layout.Style();
    // A text size of 24 in an area of 400 by 60 gives min(2, 5.12) = 2 and a canvas of 800 by 120.
    // Longer texts are scaled to keep within 2048 pixels.
    const float scale = std::min(kLetterPixels / style.size, kMostPixels / std::max(_size.x, _size.y));
    Canvas canvas(glm::max(glm::ivec2(glm::round(_size * scale)), 1));
    const glm::vec2 margin = (_size - _layout.PreferredSize()) / 2.f;
    static GlyphBitmap bitmap;
    // The outlines of all letters come first, so that none covers the letter beside it.
    for (int pass = style.outline > 0 ? 0 : 1; pass < 2; ++pass)
        for (const TextLayout::Glyph& glyph : _layout.Glyphs()) {
            const glm::vec2 at = (margin + glyph.origin) * scale;
            const float size = glyph.size * scale;
            if (glyph.font) {
                glyph.font->Draw(glyph.index, size, 0, pass ? 0 : style.outline * scale, bitmap);
                canvas.Add(bitmap, at, pass ? glyph.color : style.outlineColor);
            } else if (glyph.sprite && glyph.sprite->icon && pass) {
                glyph.sprite->icon->Draw(int(std::round(size)), bitmap);
                // A sprite's origin is its lower left corner, so the icon begins its own height
                // above.
                canvas.Add(bitmap, {at.x, at.y - size}, glyph.color);
            }
        }
    OwnMaterial().Set("_MainTex", std::make_shared<Texture>(canvas.Finish()));
}

}  // namespace Engine
