/*
 * Turns marked-up text into placed glyphs and bars, in two stages. Reading takes the markup off,
 * finds directions and line breaks and shapes the characters into pieces; placing wraps these into
 * lines, cuts and aligns them and puts each row into the order seen. A new text or style runs both
 * stages, a new box only the second. Questions about points, links and carets walk the placed
 * glyphs. The shaping buffer, the break finder and the measuring list are shared by all layouts
 * without a lock, so layouts must be used from one thread at a time.
 */
#include "engine/paint/TextLayout.h"

#include "engine/paint/Font.h"
#include "engine/paint/Markup.h"
#include "engine/paint/Sprite.h"

#include <fribidi/fribidi.h>
#include <harfbuzz/hb.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace Engine {

namespace {

constexpr char32_t kSprite = 0xFFFC, kEllipsis = 0x2026;
constexpr float kSpriteHeight = 1.2f;  // for a text size of 1
constexpr float kSpriteDrop = 0.25f;   // below the baseline
constexpr uint32_t kMostMarks = 16;    // on one letter; no language needs as many, and each costs more

// A code point that was kept. `byte` is its start in the plain text and rises through the list,
// which At() needs for its binary search. An odd `level` runs to the left.
struct Character {
    char32_t code;
    uint32_t byte, run;
    FriBidiLevel level = 0;
    bool breaks = false;  // a line may begin here
};

// A glyph in reading order.
struct Piece {
    const Font* font;  // null for a sprite
    // `character` indexes the characters. Pieces of one letter, such as a base and its mark, may
    // share it.
    uint32_t glyph, character;
    float advance;
    glm::vec2 offset;
};

struct Line {
    uint32_t first, last;  // pieces
    uint32_t begin, end;   // characters
    float width;           // without the spaces at its end
    float ascent, height;
    float top = 0, left = 0;
};

// What may hang over the end of a line without counting for its width. The figure space 0x2007 and
// the no-break space 0xA0 count like letters.
bool IsSpace(char32_t c) {
    return c == ' ' || c == '\n' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B && c != 0x2007);
}

}  // namespace

// Read() derives `marked`, `characters` and `pieces` from source and style; Place() derives the
// rest and follows indexes into those, so it must run after each Read().
struct TextLayout::Content {
    std::string source;
    TextStyle style;
    glm::vec2 box{kUnlimited, kUnlimited};

    MarkedText marked;
    std::vector<Character> characters;
    std::vector<Piece> pieces;

    std::vector<Line> lines;
    std::vector<Glyph> glyphs;
    std::vector<Bar> bars;
    std::vector<std::pair<size_t, Color>> colors;
    Rect bounds;
    bool cut = false;

    const TextLook& Look(const Character& c) const { return marked.runs[c.run].look; }
    const Font* FontOf(const TextLook& look) const { return Font::Find(style.font, look.bold, look.italic); }

    void Read() {
        marked = ReadMarkup(source, style);
        characters.clear();
        const auto* text = reinterpret_cast<const uint8_t*>(marked.text.data());
        int32_t length = int32_t(marked.text.size());
        uint32_t run = 0, marks = 0;
        for (int32_t at = 0; at < length;) {
            while (run + 1 < marked.runs.size() && marked.runs[run + 1].start <= size_t(at)) ++run;
            uint32_t start = uint32_t(at);
            UChar32 code;
            U8_NEXT_OR_FFFD(text, at, length, code);
            // Counts marks in a row, and anything else sets it back to 0. A letter with 20 marks
            // gives 17 characters; the bytes of the other 4 marks stay in the plain text, so
            // positions may jump.
            marks = code >= 0x300 && U_GET_GC_MASK(code) & U_GC_M_MASK ? marks + 1 : 0;
            if (marks <= kMostMarks) characters.push_back({char32_t(code), start, run});
        }
        FindDirections();
        FindBreaks();
        Shape();
    }

    void FindDirections() {
        // Scripts that run to the left begin at 0x590, with Hebrew. Text wholly below that keeps
        // level 0.
        if (std::all_of(characters.begin(), characters.end(), [](auto& c) { return c.code < 0x590; })) return;
        std::vector<FriBidiChar> codes;
        std::vector<FriBidiCharType> types;
        std::vector<FriBidiBracketType> brackets;
        std::vector<FriBidiLevel> levels;
        for (size_t start = 0; start < characters.size();) {
            size_t end = start;
            codes.clear();
            while (end < characters.size() && characters[end].code != '\n')
                codes.push_back(characters[end++].code);
            auto count = FriBidiStrIndex(codes.size());
            types.resize(codes.size());
            brackets.resize(codes.size());
            levels.resize(codes.size());
            fribidi_get_bidi_types(codes.data(), count, types.data());
            fribidi_get_bracket_types(codes.data(), count, types.data(), brackets.data());
            FriBidiParType direction = FRIBIDI_PAR_ON;
            // The call returns 0 when it fails; the paragraph then stays at level 0 and reads from
            // left to right.
            if (count && fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction,
                                                             levels.data()))
                for (size_t i = 0; i < codes.size(); ++i) characters[start + i].level = levels[i];
            start = end + 1;
        }
    }

    // Marks the characters before which ICU allows a new line. ICU counts in bytes here, and both
    // lists rise, so one walk matches them. A break at a dropped mark goes to the next character
    // kept.
    void FindBreaks() {
        UErrorCode status = U_ZERO_ERROR;
        static UBreakIterator* const finder = ubrk_open(UBRK_LINE, "", nullptr, 0, &status);
        if (!finder || characters.size() < 2) return;
        UText text = UTEXT_INITIALIZER;
        utext_openUTF8(&text, marked.text.data(), int64_t(marked.text.size()), &status);
        ubrk_setUText(finder, &text, &status);
        size_t at = 0;
        for (int32_t byte = ubrk_first(finder); byte != UBRK_DONE && U_SUCCESS(status);
             byte = ubrk_next(finder)) {
            while (at < characters.size() && characters[at].byte < uint32_t(byte)) ++at;
            if (at < characters.size()) characters[at].breaks = true;
        }
        utext_close(&text);
    }

    // Cuts the characters into stretches of one level, run, font and script and has HarfBuzz shape
    // each. Pieces come out in reading order, which Wrap() needs; PlaceRow() turns them round
    // later.
    void Shape() {
        pieces.clear();
        static hb_buffer_t* const buffer = hb_buffer_create();
        // Standard ligatures such as fi are off for the whole text, so both letters keep glyphs of
        // their own for colours and carets.
        static const hb_feature_t kFeatures[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)}};
        std::vector<hb_codepoint_t> codes;
        for (const Character& c : characters) codes.push_back(c.code < ' ' ? ' ' : c.code);
        hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
        // What must stay with the character before it: marks, format characters such as the joiner
        // 0x200D, and the skin tones of emoji.
        auto isMark = [&](char32_t c) {
            auto kind = hb_unicode_general_category(unicode, c);
            return kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
                   kind == HB_UNICODE_GENERAL_CATEGORY_FORMAT || (c >= 0x1F3FB && c <= 0x1F3FF);
        };
        for (uint32_t start = 0, end; start < characters.size(); start = end) {
            const Character& first = characters[start];
            const TextLook& look = Look(first);
            end = start + 1;
            if (look.sprite) {
                glm::vec2 size = look.sprite->Size();
                float height = look.size * kSpriteHeight;
                // The width follows the sprite's proportions: at text size 20, a sprite of 64 by
                // 32 gets a height of 24, an advance of 48 and hangs 5 below the baseline.
                pieces.push_back({nullptr,
                                  0,
                                  start,
                                  height * size.x / std::max(size.y, 1.f),
                                  {0, look.size * kSpriteDrop}});
                continue;
            }
            if (first.code == '\n') {
                pieces.push_back({FontOf(look), 0, start, 0, {0, 0}});
                continue;
            }
            const Font* own = FontOf(look);
            const Font* font = own->For(codes[start]);
            hb_script_t script = hb_unicode_script(unicode, first.code);
            // Must be asked in order, since it settles `script` as it goes: spaces, digits and
            // signs join any script, and the first definite one decides. "(ab" becomes Latin at
            // the a, and a Cyrillic letter behind it starts a new stretch. Within a run and level,
            // marks and what follows a joiner stay without a look at the font, as a split would
            // tear the sign apart.
            auto belongs = [&](const Character& c) {
                if (c.code == '\n' || c.level != first.level || c.run != first.run) return false;
                if (isMark(c.code) || characters[&c - characters.data() - 1].code == 0x200D) return true;
                if (own->For(c.code < ' ' ? ' ' : c.code) != font) return false;
                hb_script_t next = hb_unicode_script(unicode, c.code);
                if (next == HB_SCRIPT_COMMON || next == HB_SCRIPT_INHERITED) return true;
                if (script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED) script = next;
                return script == next;
            };
            while (end < characters.size() && belongs(characters[end])) ++end;

            hb_buffer_reset(buffer);
            // Passing all codes with a range lets HarfBuzz see the neighbours, so that Arabic
            // letters can take their joined forms across a change of colour. It also makes
            // clusters indexes into `characters`.
            hb_buffer_add_utf32(buffer, codes.data(), int(codes.size()), start, int(end - start));
            hb_buffer_set_direction(buffer, first.level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
            hb_buffer_set_script(buffer, script);
            hb_buffer_guess_segment_properties(buffer);
            hb_shape(font->Shaper(), buffer, kFeatures, std::size(kFeatures));
            unsigned count = 0;
            const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
            const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
            float unit = look.size / Font::kShaperUnits;
            for (unsigned i = 0; i < count; ++i) {
                // HarfBuzz returns a stretch that runs to the left in the order seen, so it is
                // read from its end: 2, 1, 0 for three glyphs. Its y axis points up, hence the
                // minus below.
                unsigned from = first.level & 1 ? count - 1 - i : i;
                pieces.push_back({font, infos[from].codepoint, infos[from].cluster,
                                  float(places[from].x_advance) * unit,
                                  glm::vec2(places[from].x_offset, -places[from].y_offset) * unit});
            }
        }
    }

    void EndLine(std::vector<Line>& into, uint32_t first, uint32_t last) const {
        Line line{first, last, uint32_t(characters.size()), uint32_t(characters.size()), 0, 0, 0};
        if (first < pieces.size()) line.begin = pieces[first].character;
        if (last < pieces.size()) line.end = pieces[last].character;
        float width = 0, descent = 0;
        auto grow = [&](const TextLook& look) {
            const Font* font = FontOf(look);
            line.ascent = std::max(line.ascent, font->Ascent() * look.size);
            descent = std::max(descent, (font->LineHeight() - font->Ascent()) * look.size);
        };
        uint32_t run = ~0u;
        for (uint32_t i = first; i < last; ++i) {
            const Character& c = characters[pieces[i].character];
            width += pieces[i].advance;
            // Spaces add to `width` at once, but reach the line's width only when something else
            // follows them.
            if (!IsSpace(c.code)) line.width = width;
            if (c.run != run && (c.code != '\n' || i == first)) grow(Look(c));
            run = c.run;
        }
        if (first == last) grow(marked.runs.back().look);
        line.height = (line.ascent + descent) * style.lineSpacing;
        into.push_back(line);
    }

    // Fills lines greedily. `chance` is the last piece that may begin a line, `beforeChance` the x
    // in front of it. With letters 10 wide and a width of 80, "hello world" overflows at the r,
    // where x is 80. The line ends before the w, whose x was 60, and the next goes on at 80 - 60 =
    // 20, the width of "wo".
    void Wrap(float width, std::vector<Line>& into) const {
        into.clear();
        if (!style.wraps) width = kUnlimited;
        width += 0.05f;  // a box as wide as the text wanted must hold it
        uint32_t start = 0, chance = 0;
        float x = 0, beforeChance = 0;
        for (uint32_t i = 0; i < pieces.size(); ++i) {
            const Character& c = characters[pieces[i].character];
            // Pieces that share a character must not be parted, so only the first may begin a
            // line.
            bool fresh = i == 0 || pieces[i].character != pieces[i - 1].character;
            if (c.breaks && fresh) chance = i, beforeChance = x;
            if (c.code == '\n') {
                EndLine(into, start, i + 1);
                start = i + 1;
                x = 0;
                continue;
            }
            // `i > start` leaves at least one piece in a line, however narrow the box. When the
            // line holds no chance behind its start, the word itself is broken.
            if (x + pieces[i].advance > width && !IsSpace(c.code) && i > start && fresh) {
                bool between = chance > start;
                EndLine(into, start, between ? chance : i);
                start = between ? chance : i;
                x = between ? x - beforeChance : 0;
            }
            x += pieces[i].advance;
        }
        // An empty text and the place behind a closing newline get a line too. LineAt() and
        // Caret() count on there being at least one.
        if (start < pieces.size() || pieces.empty() || characters.back().code == '\n')
            EndLine(into, start, uint32_t(pieces.size()));
    }

    bool IsCut(const std::vector<Line>& all, float width) const {
        return style.maxLines > 0 && !characters.empty() &&
               (all.size() > size_t(style.maxLines) || (!style.wraps && all.back().width > width + 0.05f));
    }

    void Place() {
        glyphs.clear();
        bars.clear();
        Wrap(box.x, lines);
        cut = IsCut(lines, box.x);
        // Text cut for its width may have fewer lines than `maxLines`, and resizing must not add
        // any.
        if (cut) lines.resize(std::min(lines.size(), size_t(style.maxLines)));

        float height = 0, widest = 0;
        for (const Line& line : lines) {
            height += line.height;
            widest = std::max(widest, line.width);
        }
        auto share = [](TextAlign align) {
            return align == TextAlign::Start ? 0.f : align == TextAlign::Center ? 0.5f : 1.f;
        };
        // Without an edge to align to, lines align with the widest.
        float room = std::isfinite(box.x) ? box.x : widest;
        float top = std::isfinite(box.y) ? (box.y - height) * share(style.vertical) : 0;
        glm::vec2 low(kUnlimited, top), high(-kUnlimited, top + height);
        std::vector<Piece> row;
        for (Line& line : lines) {
            row.assign(pieces.begin() + line.first, pieces.begin() + line.last);
            // Must come before `left` is worked out, as the ellipsis changes the line's width.
            if (cut && &line == &lines.back() && style.ellipsis) Shorten(row, line, room);
            const TextLook& look =
                row.empty() ? marked.runs.back().look : Look(characters[row.front().character]);
            line.top = top;
            line.left = (room - line.width) * share(look.align);
            PlaceRow(row, line);
            low.x = std::min(low.x, line.left);
            high.x = std::max(high.x, line.left + line.width);
            top += line.height;
        }
        bounds = Rect::FromCorners(low, high);
        for (auto& [position, color] : colors) Paint(position, color);
    }

    // Ends a row with an ellipsis, within the width.
    void Shorten(std::vector<Piece>& row, Line& line, float width) const {
        const TextLook& look = Look(characters[row.empty() ? 0 : row.back().character]);
        const Font* font = FontOf(look)->For(kEllipsis);
        hb_codepoint_t glyph = 0;
        hb_font_get_nominal_glyph(font->Shaper(), kEllipsis, &glyph);
        float own =
            float(hb_font_get_glyph_h_advance(font->Shaper(), glyph)) * look.size / Font::kShaperUnits;
        float taken = 0;
        for (const Piece& piece : row) taken += piece.advance;
        // Drops pieces from the end until the ellipsis fits and follows no space or newline. With
        // pieces 10 wide, an ellipsis of 12 and a width of 50, three stay: 30 + 12 fits, 40 + 12
        // doesn't.
        while (!row.empty() && (taken + own > width || IsSpace(characters[row.back().character].code))) {
            taken -= row.back().advance;
            row.pop_back();
        }
        // The ellipsis borrows the character before it, and with it the level, colour and
        // position. When nothing else fits, it stands alone as the line's first character.
        row.push_back({font, glyph, row.empty() ? line.begin : row.back().character, own, {0, 0}});
        line.width = taken + own;
    }

    // From reading order to the order seen: stretches that run to the left are turned round, the innermost
    // first.
    void PlaceRow(std::vector<Piece>& row, const Line& line) {
        // Spaces at the end aren't turned; in a line that runs to the left they would push the
        // letters away from its left edge.
        size_t ink = row.size();
        while (ink > 0 && IsSpace(characters[row[ink - 1].character].code)) --ink;
        auto level = [&](const Piece& piece) { return characters[piece.character].level; };
        int highest = 0;
        for (const Piece& piece : row) highest = std::max(highest, int(level(piece)));
        // Take a b D E 1 2 with levels 0 0 1 1 2 2: turn 2 gives a b D E 2 1, turn 1 gives a b 1 2
        // E D, and the number reads forwards again.
        for (int turn = highest; turn > 0; --turn)
            for (size_t i = 0; i < ink; ++i) {
                size_t end = i;
                while (end < ink && level(row[end]) >= turn) ++end;
                std::reverse(row.begin() + i, row.begin() + end);
                i = std::max(i, end);
            }
        // Half of what the line spacing adds goes above the letters. Ascent 20 and descent 5 at a
        // spacing of 1.2 make a height of 30, with the baseline 22.5 below the top.
        float x = line.left,
              baseline = line.top + line.ascent + (line.height - line.height / style.lineSpacing) / 2;
        for (const Piece& piece : row) {
            const Character& c = characters[piece.character];
            if (c.code == '\n') continue;
            const TextLook& look = Look(c);
            glm::vec2 origin = glm::vec2(x, baseline) + piece.offset;
            glyphs.push_back({piece.font, piece.font ? nullptr : look.sprite, piece.glyph, c.byte, origin,
                              piece.font ? look.size : look.size * kSpriteHeight, piece.advance, look.color});
            for (auto [wanted, height] : {std::pair{look.underlined, 0.12f}, {look.struck, -0.3f}}) {
                if (!wanted) continue;
                Rect bar{x, baseline + height * look.size, piece.advance, std::max(look.size / 16, 1.f)};
                // Lengthens a bar that ends at x with the same y and colour. The whole list is
                // searched, since underlines and strikes alternate in it.
                auto before = std::find_if(bars.begin(), bars.end(), [&](const Bar& b) {
                    return b.area.y == bar.y && b.color == look.color &&
                           std::abs(b.area.x + b.area.width - x) < 0.01f;
                });
                if (before == bars.end())
                    bars.push_back({bar, look.color});
                else
                    before->area.width += piece.advance;
            }
            x += piece.advance;
        }
    }

    void Paint(size_t position, const Color& color) {
        for (Glyph& glyph : glyphs)
            if (glyph.position == position) glyph.color = color;
    }

    const Line& LineAt(float y) const {
        auto line =
            std::find_if(lines.begin(), lines.end(), [&](const Line& l) { return y < l.top + l.height; });
        return line == lines.end() ? lines.back() : *line;
    }
    size_t Byte(uint32_t character) const {
        return character < characters.size() ? characters[character].byte : marked.text.size();
    }
    const Character& At(const Glyph& glyph) const {
        return *std::lower_bound(characters.begin(), characters.end(), glyph.position,
                                 [](const Character& c, uint32_t byte) { return c.byte < byte; });
    }
    // Calls with each glyph of a line.
    template <class F>
    void Each(const Line& line, F&& visit) const {
        // Within a line the glyphs lie in the order seen, so callers add up advances from the
        // line's left edge to know where each stands.
        for (const Glyph& glyph : glyphs)
            if (glyph.position >= Byte(line.begin) && glyph.position < Byte(line.end)) visit(glyph);
    }
};

TextLayout::TextLayout() : TextLayout("", {}) {}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, glm::vec2 box)
    : _content(std::make_unique<Content>()) {
    _content->source = text;
    _content->style = style;
    _content->box = glm::max(box, glm::vec2(0));
    _content->Read();
    _content->Place();
}

// Deleting Content needs its full definition, which stands above. A layout that was moved from
// holds no content and may only be assigned to or destroyed.
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

bool TextLayout::Set(std::string_view text, const TextStyle& style) {
    if (text == _content->source && style == _content->style) return false;
    _content->source = text;
    _content->style = style;
    // The positions belong to the old text.
    _content->colors.clear();
    _content->Read();
    _content->Place();
    return true;
}

bool TextLayout::SetBox(glm::vec2 size) {
    size = glm::max(size, glm::vec2(0));
    if (size == _content->box) return false;
    _content->box = size;
    _content->Place();
    return true;
}

glm::vec2 TextLayout::PreferredSize(float width) const {
    // Kept between calls; the placed lines stay untouched. Lines past `maxLines` don't add to the
    // size.
    static std::vector<Line> lines;
    _content->Wrap(width, lines);
    if (int most = _content->style.maxLines; most > 0 && lines.size() > size_t(most))
        lines.resize(size_t(most));
    glm::vec2 size(0, 0);
    for (const Line& line : lines) size = {std::max(size.x, line.width), size.y + line.height};
    return size;
}

Rect TextLayout::Bounds() const { return _content->bounds; }
int TextLayout::LineCount() const { return int(_content->lines.size()); }
bool TextLayout::IsCut() const { return _content->cut; }
const std::string& TextLayout::PlainText() const { return _content->marked.text; }
const std::vector<TextLayout::Glyph>& TextLayout::Glyphs() const { return _content->glyphs; }
const std::vector<TextLayout::Bar>& TextLayout::Bars() const { return _content->bars; }
const TextStyle& TextLayout::Style() const { return _content->style; }

void TextLayout::SetColor(size_t position, const Color& color) {
    auto known = std::find_if(_content->colors.begin(), _content->colors.end(),
                              [&](auto& c) { return c.first == position; });
    if (known == _content->colors.end())
        _content->colors.emplace_back(position, color);
    else
        known->second = color;
    _content->Paint(position, color);
}

std::string_view TextLayout::LinkAt(glm::vec2 point) const {
    std::string_view link;
    const Line& line = _content->LineAt(point.y);
    // LineAt() gives a line even for points above or below the text, and those must hit no link.
    if (point.y < line.top || point.y >= line.top + line.height) return link;
    float x = line.left;
    _content->Each(line, [&](const Glyph& glyph) {
        int id = _content->Look(_content->At(glyph)).link;
        if (id >= 0 && point.x >= x && point.x < x + glyph.advance) link = _content->marked.links[size_t(id)];
        x += glyph.advance;
    });
    return link;
}

// Takes the nearest glyph edge in the line. An edge stands for the byte before or behind the
// glyph, swapped where text runs to the left. A one-byte glyph at position 3, from x 20 to 30,
// gives 3 for a point at 24 and 4 at 26. A line without glyphs gives its first byte.
size_t TextLayout::PositionAt(glm::vec2 point) const {
    const Line& line = _content->LineAt(point.y);
    size_t position = _content->Byte(line.begin);
    float x = line.left, nearest = kUnlimited;
    auto consider = [&](float edge, size_t byte) {
        if (std::abs(edge - point.x) < nearest) nearest = std::abs(edge - point.x), position = byte;
    };
    _content->Each(line, [&](const Glyph& glyph) {
        const Character& c = _content->At(glyph);
        size_t after = _content->Byte(uint32_t(&c - _content->characters.data()) + 1);
        bool left = c.level & 1;
        consider(x, left ? after : glyph.position);
        x += glyph.advance;
        consider(x, left ? glyph.position : after);
    });
    return position;
}

// The last line that begins at or before the position wins, so the place between two wrapped lines
// belongs to the second. `nearest` is the best position plus 1, or 0 for none; a direct hit sets
// the highest value, which no earlier character can replace.
Rect TextLayout::Caret(size_t position) const {
    const Line* line = &_content->lines.front();
    for (const Line& next : _content->lines)
        if (_content->Byte(next.begin) <= position) line = &next;
    Rect caret{line->left, line->top, 0, line->height};
    float x = line->left;
    size_t nearest = 0;
    _content->Each(*line, [&](const Glyph& glyph) {
        const Character& c = _content->At(glyph);
        bool left = c.level & 1;
        // Before the character at the position, or behind the last one before it.
        if (glyph.position == position) caret.x = left ? x + glyph.advance : x, nearest = position + 1;
        if (glyph.position < position && glyph.position + 1 > nearest)
            caret.x = left ? x : x + glyph.advance, nearest = glyph.position + 1;
        x += glyph.advance;
    });
    return caret;
}

}  // namespace Engine
