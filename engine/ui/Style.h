#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

#include "engine/paint/TextLayout.h"

namespace Engine {

// How an element looks and what room it takes. Themes and layouts write the fields under the names in
// brackets.
struct Style {
    // [font] [family] [color] [bold] [italic] [align] [lines], [textOutline] [textOutlineWidth] around the
    // letters
    TextStyle text{.size = 40, .vertical = TextAlign::Center};
    Color fill = kClear, fillTo = kClear;           // [fill], [fillTo] makes a gradient
    Color accent = kBlack;                          // [accent]: knobs, bars, checks, carets
    Color outline = kClear;                         // [outline] [outlineWidth]
    Color shadow = kClear;                          // [shadow] [blur]
    Color backdrop = kClear;                        // [backdrop] covers all that lies behind
    float outlineWidth = 3, blur = 24, radius = 0;  // [radius]
    Color edge = kClear;                            // [edge]: the side of a tile, below its face
    float edgeWidth = 10;                           // [edgeWidth]
    float iconSize = 48;                            // [iconSize]
    std::string icon;                               // [icon]
    Color iconColor = kClear;                       // [iconColor], when not that of the text
    bool iconAbove = false;                         // [iconAbove]: the text stands below it
    std::string sound, soundOff;                    // [sound] of a click, of being switched on or grabbed;
                                                    // [soundOff] of being switched off or let go
    bool boxed = false;  // [boxed]: a toggle shows its state by its whole box, not by a switch

    glm::vec4 padding{0};              // [padding]: 20, [across, down] or [left, top, right, bottom]
    float spacing = 24;                // [spacing]: between what is stacked, and between icon and text
    glm::vec4 safe{0};                 // [safe]: the content keeps off the notch and the system's bars; true,
                                       // "top" or "bottom"
    glm::vec2 minSize{0}, grow{1, 0};  // [minWidth] [minHeight] [grow]: 1 or [across, down]
    float maxWidth = std::numeric_limits<float>::infinity();  // [maxWidth]
    float side = 0.5f;                   // [side]: where in its column it stands: "left", "center" or "right"
    std::optional<float> width, height;  // [width] [height], [size] for both
    std::string at;                      // [at]: "top left", "fill", see RectTransform::Place
    std::optional<glm::vec2> offset;     // [offset]: [right, up] from there
    std::optional<float> margin;         // [margin] around what fills or has grown as large as it can

    float Side() const { return edge.a > 0 ? edgeWidth : 0; }
    // The padding and the edge.
    glm::vec4 Insets() const { return padding + glm::vec4(0, 0, 0, Side()); }
};

// Colours and styles by name, from one file.
class Theme {
public:
    explicit Theme(const std::filesystem::path& file);
    ~Theme();

    // "button primary": each name adds to those before it.
    const Style& Find(std::string_view names);
    // A colour of the theme or one written out; none when it is neither.
    std::optional<Color> FindColor(std::string_view name) const;

    // Changes what the object names; a layout's keys for other things are passed over. Throws with the key of
    // a mistake.
    void Apply(const nlohmann::json& look, Style& style) const;
    void Apply(std::string_view names, Style& style) const;
    static bool IsField(std::string_view key);

private:
    std::map<std::string, Color, std::less<>> _colors;
    std::map<std::string, nlohmann::json, std::less<>> _looks;
    std::map<std::string, Style, std::less<>> _styles;
};

}  // namespace Engine
