#pragma once

#include "engine/render/Color.h"
#include "engine/render/Rect.h"

#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Font;
struct Sprite;

enum class TextAlign : uint8_t { Start, Center, End };

struct TextStyle {
    std::string font;  // a family; empty for the game's own
    float size = 24;
    Color color = kBlack;
    bool bold = false, italic = false;
    TextAlign horizontal = TextAlign::Start;  // Start is the left, also for scripts that run to the left
    TextAlign vertical = TextAlign::Start;
    bool wraps = true;
    bool isRich = true;  // false shows markup as it stands
    int maxLines = 0;    // 0 for as many as there are
    bool ellipsis = true;
    float lineSpacing = 1;
    float outline = 0;  // width around the letters
    Color outlineColor = kBlack;

    bool operator==(const TextStyle&) const = default;
};

// A text set in a box. Keep it beside what shows it: setting the same again costs a comparison.
// Markup: <b> <i> <u> <s> <size=24> <size=120%> <color=#RRGGBBAA> <color=red> <align=right> <link="id"> <br>
// <sprite=3> <sprite name="x">. What is no such tag stands in the text.
class TextLayout {
public:
    static constexpr float kUnlimited = std::numeric_limits<float>::infinity();

    TextLayout();
    TextLayout(std::string_view text, const TextStyle& style, glm::vec2 box = {kUnlimited, kUnlimited});
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    // True when something changed.
    bool Set(std::string_view text, const TextStyle& style);
    bool SetBox(glm::vec2 size);

    // What the text wants, given a width to wrap at.
    glm::vec2 PreferredSize(float width = kUnlimited) const;

    // What it takes in its box.
    Rect Bounds() const;
    int LineCount() const;
    bool IsCut() const;  // by maxLines

    // The text as read: without markup.
    const std::string& PlainText() const;
    // Points are measured from the box's top left corner. Empty when there is no link.
    std::string_view LinkAt(glm::vec2 point) const;
    // Positions count the bytes of the plain text.
    size_t PositionAt(glm::vec2 point) const;
    Rect Caret(size_t position) const;
    // Overrides the colour of one character until the text changes.
    void SetColor(size_t position, const Color& color);
    size_t shown = std::numeric_limits<size_t>::max();  // only what stands before this position is drawn

    struct Glyph {
        const Font* font;  // null for a sprite
        const Sprite* sprite;
        uint32_t index;
        uint32_t position;  // in the plain text
        glm::vec2 origin;   // on the baseline; the lower left corner of a sprite
        float size;
        float advance;
        Color color;
    };
    struct Bar {  // under or through letters
        Rect area;
        Color color;
    };
    const std::vector<Glyph>& Glyphs() const;
    const std::vector<Bar>& Bars() const;
    const TextStyle& Style() const;

private:
    struct Content;

    std::unique_ptr<Content> _content;
};

}  // namespace Engine
