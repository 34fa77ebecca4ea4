/*
 * Finds installed fonts, measures them and draws their glyphs. Fontconfig picks a file for a
 * family and style, or for a character the font at hand lacks; HarfBuzz reads the measures and
 * tells which characters a font holds; FreeType draws, and opens the file only with the first
 * glyph. Fonts are kept for the whole run in static maps, so the pointers that Load, Find and For
 * return stay valid. Draw gives one byte of coverage per pixel, or four of color for fonts made of
 * colored bitmaps.
 */
#include "engine/paint/Font.h"

#include "engine/core/Log.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <harfbuzz/hb.h>
#include <unicode/uchar.h>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace Engine {

namespace {

constexpr const char* kOwnFamily = "Noto Sans";

// Made at first use and not released here, as the fonts in Load's static map still close their
// faces when the program ends.
FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

struct Match {
    std::string file;
    int index = 0;
    bool bold = false, italic = false;
};

// The nearest font file, or none. With a character, one that holds it.
Match FindFile(const std::string& family, bool bold, bool italic, char32_t character = 0) {
    std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> wanted(FcPatternCreate(), FcPatternDestroy);
    auto add = [&](const std::string& name) {
        FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(name.c_str()));
    };
    // Order is preference: the family asked for, then the own one.
    if (!family.empty()) add(family);
    add(kOwnFamily);
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    FcPatternAddInteger(wanted.get(), FC_SLANT, italic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    if (character) {
        FcCharSet* characters = FcCharSetCreate();
        FcCharSetAddChar(characters, character);
        FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters);
        FcCharSetDestroy(characters);
    }
    // Fontconfig wants both substitutions done before it matches.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> found(FcFontMatch(nullptr, wanted.get(), &result),
                                                                  FcPatternDestroy);
    Match match;
    FcChar8* file = nullptr;
    if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch) return match;
    // Copied, because the text belongs to `found`, which is freed on return.
    match.file = reinterpret_cast<const char*>(file);
    FcPatternGetInteger(found.get(), FC_INDEX, 0, &match.index);
    int weight = 0, slant = 0;
    FcPatternGetInteger(found.get(), FC_WEIGHT, 0, &weight);
    FcPatternGetInteger(found.get(), FC_SLANT, 0, &slant);
    // The match is only the nearest, so its real style is noted for Find to make up the
    // difference.
    match.bold = weight >= FC_WEIGHT_DEMIBOLD;
    match.italic = slant != FC_SLANT_ROMAN;
    return match;
}

// Blue, green, red, alpha, shrunk to red, green, blue, alpha: each pixel the mean of those it covers.
void Shrink(const FT_Bitmap& from, GlyphBitmap& to) {
    to.pixels.resize(size_t(to.size.x) * to.size.y * 4);
    for (int y = 0; y < to.size.y; ++y)
        for (int x = 0; x < to.size.x; ++x) {
            // From 136 columns to 34, pixel 0 covers columns 0 to 3. The max keeps at least one
            // column where the picture grows, so `count` is never 0.
            int left = x * int(from.width) / to.size.x,
                right = std::max(left + 1, (x + 1) * int(from.width) / to.size.x);
            int top = y * int(from.rows) / to.size.y,
                bottom = std::max(top + 1, (y + 1) * int(from.rows) / to.size.y);
            int sum[4] = {}, count = (right - left) * (bottom - top);
            for (int row = top; row < bottom; ++row)
                for (int column = left; column < right; ++column)
                    for (int c = 0; c < 4; ++c) sum[c] += from.buffer[row * from.pitch + column * 4 + c];
            uint8_t* pixel = &to.pixels[(size_t(y) * to.size.x + x) * 4];
            // Swaps blue and red, 2 - c, and leaves alpha in its place.
            for (int c = 0; c < 4; ++c) pixel[c] = uint8_t(sum[c == 3 ? 3 : 2 - c] / count);
        }
}

}  // namespace

struct Font::Face {
    std::string file;
    int index;
    FT_Face face = nullptr;  // opened with the first glyph drawn
    bool opened = false, slanted = false, thickened = false;

    FT_Face Open() {
        // Marked as opened even if that fails, so a bad file is tried only once.
        if (!std::exchange(opened, true) && !file.empty()) FT_New_Face(Library(), file.c_str(), index, &face);
        return face;
    }
    ~Face() {
        if (face) FT_Done_Face(face);
    }
};

Font::Font(const std::string& file, int index, bool bold, bool italic)
    : _face(std::make_unique<Face>()), _bold(bold), _italic(italic) {
    _face->file = file;
    _face->index = index;
    hb_blob_t* blob = file.empty() ? hb_blob_get_empty() : hb_blob_create_from_file(file.c_str());
    // The font keeps its own reference to the face, and the face to the blob, so both can be let
    // go below.
    hb_face_t* face = hb_face_create(blob, unsigned(index));
    _shaper = hb_font_create(face);
    hb_font_set_scale(_shaper, kShaperUnits, kShaperUnits);
    hb_font_extents_t extents;
    // The scale makes the measures fractions of the font size. The descender is negative below the
    // baseline: 0.9 and -0.3 without a gap give a line height of 1.2. Without usable measures the
    // fields keep what they had.
    if (hb_font_get_h_extents(_shaper, &extents) && extents.ascender > extents.descender) {
        _ascent = float(extents.ascender) / kShaperUnits;
        _lineHeight = float(extents.ascender - extents.descender + extents.line_gap) / kShaperUnits;
    }
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}

Font::~Font() { hb_font_destroy(_shaper); }

const Font* Font::Load(const std::string& file, int index, bool bold, bool italic) {
    static std::map<std::tuple<std::string, int, bool, bool>, std::unique_ptr<Font>> fonts;
    // The style asked for is part of the key, so one file used as both regular and bold gives two
    // fonts, and thickening one leaves the other alone.
    std::unique_ptr<Font>& font = fonts[{file, index, bold, italic}];
    if (!font) font.reset(new Font(file, index, bold, italic));
    return font.get();
}

const Font* Font::Find(std::string_view family, bool bold, bool italic) {
    // std::less<> lets the lookup compare with a string_view, so a hit makes no string.
    static std::map<std::tuple<std::string, bool, bool>, const Font*, std::less<>> found;
    std::tuple<std::string_view, bool, bool> key(family, bold, italic);
    if (auto font = found.find(key); font != found.end()) return font->second;
    Match match = FindFile(std::string(family), bold, italic);
    if (match.file.empty()) Log::Error("No font is installed: texts stay empty");
    const Font* font = Load(match.file, match.index, bold, italic);
    // Draw makes up the style that the file lacks.
    font->_face->thickened = bold && !match.bold;
    font->_face->slanted = italic && !match.italic;
    found.emplace(key, font);
    return font;
}

const Font* Font::For(char32_t character) const {
    static std::map<std::tuple<char32_t, bool, bool>, const Font*> others;
    // Characters shown as emoji by default skip this font even if it holds them, so that an emoji
    // font can draw them.
    bool emoji = character > 0xFF && u_hasBinaryProperty(UChar32(character), UCHAR_EMOJI_PRESENTATION);
    hb_codepoint_t glyph = 0;
    if (!emoji && hb_font_get_nominal_glyph(_shaper, character, &glyph)) return this;
    const Font*& font = others[{character, _bold, _italic}];
    if (!font) {
        Match match = FindFile(emoji ? "emoji" : "", _bold, _italic, character);
        font = match.file.empty() ? this : Load(match.file, match.index, _bold, _italic);
        // Fontconfig answers with its nearest font even when that lacks the character, so the
        // glyph is looked up before the font is taken.
        if (!hb_font_get_nominal_glyph(font->_shaper, character, &glyph)) font = this;
    }
    return font;
}

void Font::Draw(uint32_t index, float size, float shift, float outline, GlyphBitmap& to) const {
    // Emptied first, so each early return leaves an empty bitmap.
    to = {};
    FT_Face face = _face->Open();
    if (!face) return;
    if (FT_HAS_FIXED_SIZES(face) && !FT_IS_SCALABLE(face)) {
        // Bitmaps have no shape to outline. The first size the font has is taken and scaled.
        if (outline > 0 || FT_Select_Size(face, 0) ||
            FT_Load_Glyph(face, index, FT_LOAD_COLOR | FT_LOAD_RENDER))
            return;
        const FT_GlyphSlot slot = face->glyph;
        if (slot->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return;
        // A font of 109 pixels drawn at 32 has the scale 0.294, so a bitmap of 136 by 128 becomes
        // 40 by 38.
        float scale = size / float(face->size->metrics.y_ppem);
        to.size =
            glm::max(glm::ivec2(glm::round(glm::vec2(slot->bitmap.width, slot->bitmap.rows) * scale)), 1);
        to.offset = glm::round(glm::vec2(slot->bitmap_left, -slot->bitmap_top) * scale);
        to.colored = true;
        Shrink(slot->bitmap, to);
        return;
    }
    // Sizes are in 64ths, so 12.5 becomes 800; at 72 dpi a point is a pixel.
    FT_Set_Char_Size(face, 0, FT_F26Dot6(std::lround(size * 64)), 72, 72);
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return;
    FT_Outline* shape = &face->glyph->outline;
    // Thickens by a 24th of the size, 1 pixel at 24. This, the slant and the shift change the
    // outline in the slot, so they must come before FT_Get_Glyph copies it.
    if (_face->thickened) FT_Outline_Embolden(shape, FT_Pos(size * 64 / 24));
    if (_face->slanted) {
        // 0x3000 of 0x10000 is 0.1875: a point 16 above the baseline moves 3 to the right.
        FT_Matrix slant{0x10000, 0x3000, 0, 0x10000};
        FT_Outline_Transform(shape, &slant);
    }
    FT_Outline_Translate(shape, FT_Pos(shift * 64), 0);
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return;
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                       0);
        // Takes the outer border, so the letter grows by `outline` pixels. The last argument frees
        // the old glyph and puts the new one in its place.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    // On success the bitmap takes the place of the glyph, on failure the glyph stays, so the
    // FT_Done_Glyph below fits both.
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        to.size = {int(drawn->bitmap.width), int(drawn->bitmap.rows)};
        to.offset = {drawn->left, -drawn->top};
        to.pixels.resize(size_t(to.size.x) * to.size.y);
        // Copied row by row, since `pitch` may be more than the width. A space has no rows and
        // leaves `pixels` empty.
        for (int y = 0; y < to.size.y; ++y)
            memcpy(&to.pixels[size_t(y) * to.size.x], drawn->bitmap.buffer + y * drawn->bitmap.pitch,
                   size_t(to.size.x));
    }
    FT_Done_Glyph(glyph);
}

}  // namespace Engine
