#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

#include "engine/text/TextLayout.h"

namespace Engine {

// How an element looks and what room it takes. Themes and layouts write the fields under the names in
// brackets.
struct Style {
    // [font] [color] [bold] [italic] [align] [lines], [textOutline] [textOutlineWidth] around the letters
    TextStyle text{.size = 40, .vertical = TextAlign::Center};
    Color fill = kClear, fillTo = kClear;           // [fill], [fillTo] makes a gradient
    Color accent = kBlack;                          // [accent]: knobs, bars, checks, carets
    Color outline = kClear;                         // [outline] [outlineWidth]
    Color shadow = kClear;                          // [shadow] [blur]
    Color backdrop = kClear;                        // [backdrop] covers all that lies behind
    float outlineWidth = 3, blur = 24, radius = 0;  // [radius]
    float iconSize = 48;                            // [iconSize]
    std::string icon;                               // [icon]
    std::string sound, soundOff;                    // [sound] of a click, of being switched on or grabbed;
                                                    // [soundOff] of being switched off or let go
    bool boxed = false;  // [boxed]: a toggle shows its state by its whole box, not by a switch

    glm::vec4 padding{0};                // [padding]: 20, [across, down] or [left, top, right, bottom]
    float spacing = 24;                  // [spacing]: between what is stacked, and between icon and text
    bool safe = false;                   // [safe]: the content keeps off the notch and the system's bars
    glm::vec2 minSize{0}, grow{1, 0};    // [minWidth] [minHeight] [grow]: 1 or [across, down]
    std::optional<float> width, height;  // [width] [height]
    std::string at;                      // [at]: "top left", "fill", see RectTransform::Place
    std::optional<glm::vec2> offset;     // [offset]: [right, up] from there
    std::optional<float> margin;         // [margin] around what fills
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

    // Changes what the object names; keys that are no part of a style are passed over. Throws with the key of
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
