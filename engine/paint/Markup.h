#pragma once

#include "engine/paint/TextLayout.h"

namespace Engine {

// How a stretch of a text looks.
struct TextLook {
    float size;
    Color color;
    bool bold, italic, underlined = false, struck = false;
    TextAlign align;
    int link = -1;
    const Sprite* sprite = nullptr;

    bool operator==(const TextLook&) const = default;
};

struct MarkedText {
    struct Run {
        size_t start;  // byte of the text
        TextLook look;
    };
    std::string text;  // a sprite stands as U+FFFC
    std::vector<Run> runs;
    std::vector<std::string> links;
};

MarkedText ReadMarkup(std::string_view source, const TextStyle& style);

}  // namespace Engine
