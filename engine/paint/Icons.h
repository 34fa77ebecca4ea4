#pragma once

#include "engine/paint/Font.h"

#include <span>

namespace Engine {

// A flat picture made of shapes on a grid of 24 by 24, drawn crisply at any size. Later shapes lie above:
//   disc x y r
//   ring x y r width
//   box x y width height r
//   line width x y x y ...
//   fill r x y x y ...        r goes beyond the corners and rounds them
//   cut, add                  what follows is taken away, or added again
//   #RRGGBB                   the colour of what follows; without any it is the one the icon is drawn with
struct Icon {
    std::string_view name;
    std::string_view shapes;

    bool IsColored() const { return shapes.starts_with('#'); }
    void Draw(int size, GlyphBitmap& to) const;
};

std::span<const Icon> AllIcons();

}  // namespace Engine
