#pragma once

#include "engine/text/Font.h"

#include <span>

namespace Engine {

// A flat picture made of shapes on a grid of 24 by 24, drawn crisply at any size. Later shapes lie above:
//   disc x y r    box x y width height r    fill r x y x y ...    line width x y x y ...    curve width 8
//   numbers cut: what follows is taken away    add: what follows is added again #RRGGBB: what follows has
//   this colour; an icon without any takes the colour it is drawn with
struct Icon {
    std::string_view name;
    std::string_view shapes;

    bool IsColored() const { return shapes.starts_with('#'); }
    void Draw(int size, GlyphBitmap& to) const;
};

std::span<const Icon> AllIcons();

}  // namespace Engine
