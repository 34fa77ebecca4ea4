/*
 * Turns looks written in JSON into Style values. A Theme takes the built-in looks first and lays
 * those of its file over them field by field, keeping both as JSON. Find takes names separated by
 * spaces, applies their looks in turn to one Style, so that later ones win, and keeps the result
 * for the next call. Colours have a table apart from the other fields, because their values may be
 * names that only the theme can resolve. Apply throws at a mistake; the constructor and Find call
 * it inside Log::Guard.
 */
#include "engine/ui/Style.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Json.h"

namespace Engine {

using nlohmann::json;

namespace {

// What controls need to be seen and pressed, whatever the theme's file says.
constexpr const char* kPlain = R"({
    "colors": {"text": "#1d2939", "muted": "#667085", "surface": "#ffffff", "line": "#d0d5dd",
               "soft": "#eef1f5", "accent": "#2563eb", "onAccent": "#ffffff"},
    "styles": {
        "label": {"color": "text"},
        "panel": {"fill": "surface", "radius": 28},
        "picture": {"iconSize": 96, "grow": 0, "color": "text"},
        "progress": {"fill": "soft", "accent": "accent", "radius": 14, "minHeight": 28},
        "button": {"fill": "soft", "color": "text", "bold": true, "align": "center", "radius": 28,
                   "padding": [36, 20], "spacing": 16, "minHeight": 112, "minWidth": 112},
        "toggle": {"color": "text", "accent": "accent", "fill": "line", "minHeight": 96},
        "slider": {"fill": "line", "accent": "accent", "minHeight": 96, "minWidth": 240},
        "field": {"fill": "surface", "outline": "line", "accent": "accent", "color": "text", "radius": 24,
                  "padding": [32, 20], "minHeight": 112, "minWidth": 240},
        "dropdown": {"fill": "surface", "outline": "line", "accent": "accent", "color": "text", "lines": 1,
                     "radius": 24, "padding": [32, 20], "minHeight": 112, "minWidth": 240},
        "options": {"fill": "surface", "radius": 24, "shadow": "#10182840", "padding": 12, "spacing": 4},
        "option": {"fill": "#00000000", "bold": false, "align": "left", "minHeight": 96},
        "chosen": {"fill": "soft", "bold": true},
        "scroll": {"grow": 1, "minWidth": 240, "accent": "#66708566"},
        "touch": {"minHeight": 112, "minWidth": 112},
        "default": {"fill": "surface", "radius": 28, "shadow": "#10182833", "padding": 40, "safe": true,
                    "at": "fill middle", "margin": 40}
    }
})";

// One number counts for both: 12 gives (12, 12). Of an array the first two are taken, and a
// shorter one throws.
glm::vec2 Pair(const json& value) {
    if (value.is_number()) return glm::vec2(value.get<float>());
    return {value.at(0).get<float>(), value.at(1).get<float>()};
}
// Four numbers are left, top, right and bottom. A pair is across and down, so [36, 20] becomes 36,
// 20, 36, 20, and a single number goes to all sides.
glm::vec4 Sides(const json& value) {
    if (value.is_array() && value.size() == 4)
        return {value[0].get<float>(), value[1].get<float>(), value[2].get<float>(), value[3].get<float>()};
    glm::vec2 pair = Pair(value);
    return {pair, pair};
}
// An unknown word throws out of at(), as in the helpers below; Apply turns that into a message
// with the field and its value.
TextAlign Align(const json& value) {
    static const std::map<std::string, TextAlign> kWords = {
        {"left", TextAlign::Start}, {"center", TextAlign::Center}, {"right", TextAlign::End}};
    return kWords.at(value.get<std::string>());
}

// The sides that keep off: left, top, right, bottom.
glm::vec4 Safe(const json& value) {
    // True keeps off all four sides, false none. The words leave out the opposite side: "top" has
    // 0 for the bottom, since something at the top doesn't reach down there.
    if (value.is_boolean()) return glm::vec4(value.get<bool>() ? 1 : 0);
    static const std::map<std::string, glm::vec4> kWords = {{"top", {1, 1, 1, 0}}, {"bottom", {1, 0, 1, 1}}};
    return kWords.at(value.get<std::string>());
}

float Side(const json& value) {
    static const std::map<std::string, float> kWords = {{"left", 0.f}, {"center", 0.5f}, {"right", 1.f}};
    return kWords.at(value.get<std::string>());
}

using Apply = void (*)(Style&, const json&);
// A field is known by its entry here, to IsField as well as to Apply, so a new one needs nothing
// else to be read. A value that doesn't convert throws. Mind that "plain" is stored the other way
// round, as isRich, and that "size" sets both width and height. std::less<> allows lookups by
// string_view without making a string.
const std::map<std::string, Apply, std::less<>> kFields = {
    {"font", [](Style& s, const json& v) { s.text.size = v; }},
    {"family", [](Style& s, const json& v) { s.text.font = v; }},
    {"bold", [](Style& s, const json& v) { s.text.bold = v; }},
    {"italic", [](Style& s, const json& v) { s.text.italic = v; }},
    {"align", [](Style& s, const json& v) { s.text.horizontal = Align(v); }},
    {"plain", [](Style& s, const json& v) { s.text.isRich = !v.get<bool>(); }},
    {"lines", [](Style& s, const json& v) { s.text.maxLines = v; }},
    {"textOutlineWidth", [](Style& s, const json& v) { s.text.outline = v; }},
    {"outlineWidth", [](Style& s, const json& v) { s.outlineWidth = v; }},
    {"blur", [](Style& s, const json& v) { s.blur = v; }},
    {"radius", [](Style& s, const json& v) { s.radius = v; }},
    {"boxed", [](Style& s, const json& v) { s.boxed = v; }},
    {"icon", [](Style& s, const json& v) { s.icon = v; }},
    {"sound", [](Style& s, const json& v) { s.sound = v; }},
    {"soundOff", [](Style& s, const json& v) { s.soundOff = v; }},
    {"iconAbove", [](Style& s, const json& v) { s.iconAbove = v; }},
    {"edgeWidth", [](Style& s, const json& v) { s.edgeWidth = v; }},
    {"iconSize", [](Style& s, const json& v) { s.iconSize = v; }},
    {"padding", [](Style& s, const json& v) { s.padding = Sides(v); }},
    {"spacing", [](Style& s, const json& v) { s.spacing = v; }},
    {"minWidth", [](Style& s, const json& v) { s.minSize.x = v; }},
    {"minHeight", [](Style& s, const json& v) { s.minSize.y = v; }},
    {"maxWidth", [](Style& s, const json& v) { s.maxWidth = v; }},
    {"side", [](Style& s, const json& v) { s.side = Side(v); }},
    {"width", [](Style& s, const json& v) { s.width = v.get<float>(); }},
    {"height", [](Style& s, const json& v) { s.height = v.get<float>(); }},
    {"size", [](Style& s, const json& v) { s.width = s.height = v.get<float>(); }},
    {"grow", [](Style& s, const json& v) { s.grow = Pair(v); }},
    {"at", [](Style& s, const json& v) { s.at = v; }},
    {"offset", [](Style& s, const json& v) { s.offset = Pair(v); }},
    {"safe", [](Style& s, const json& v) { s.safe = Safe(v); }},
    {"margin", [](Style& s, const json& v) { s.margin = v.get<float>(); }},
};

// Each entry gives a reference to the member, not a setter for JSON: Apply first resolves the
// colour with the theme's names and then writes it through the reference.
const std::map<std::string, Color& (*)(Style&), std::less<>> kColors = {
    {"color", [](Style& s) -> Color& { return s.text.color; }},
    {"textOutline", [](Style& s) -> Color& { return s.text.outlineColor; }},
    {"fill", [](Style& s) -> Color& { return s.fill; }},
    {"fillTo", [](Style& s) -> Color& { return s.fillTo; }},
    {"accent", [](Style& s) -> Color& { return s.accent; }},
    {"outline", [](Style& s) -> Color& { return s.outline; }},
    {"edge", [](Style& s) -> Color& { return s.edge; }},
    {"iconColor", [](Style& s) -> Color& { return s.iconColor; }},
    {"shadow", [](Style& s) -> Color& { return s.shadow; }},
    {"backdrop", [](Style& s) -> Color& { return s.backdrop; }},
};

}  // namespace

Theme::Theme(const std::filesystem::path& file) {
    // Without a file the theme consists of the built-in looks alone.
    json own = std::filesystem::exists(file) ? LoadJson(file) : json::object();
    for (const json& source : {json::parse(kPlain), own}) {
        Log::Guard(file.string(), [&] {
            // Either section may be missing and then counts as empty.
            const json colors = source.value("colors", json::object()),
                       looks = source.value("styles", json::object());
            // Colours come before the looks, because trying a look below resolves its colour
            // names. The entries run in the order of their keys, and a colour that names another
            // takes the value that one has by then, so later changes don't reach it.
            for (auto& [name, value] : colors.items()) {
                if (auto color = FindColor(value.get<std::string>()))
                    _colors[name] = *color;
                else
                    Log::Error(file.string() + ": colors." + name + ": no such colour: " + value.dump());
            }
            for (auto& [name, look] : looks.items()) {
                // Each look has its own Guard, so that a mistake is reported with the name of the
                // look it is in.
                Log::Guard(file.string() + ": styles." + name, [&, &name = name, &look = look] {
                    // An unknown field is only logged. It is merged with the rest, and Apply
                    // passes over it.
                    for (auto& [key, value] : look.items())
                        if (!IsField(key))
                            Log::Error(file.string() + ": styles." + name + ": no such field: " + key);
                    // A trial on a Style that is thrown away: a bad value throws here, before the
                    // look gets into _looks, where it would spoil every later Find that names it.
                    Style tried;
                    Apply(look, tried);
                    // Merges by field, so a file that gives "button" only a radius keeps its
                    // built-in fill and padding. Colour names stay names here and are resolved
                    // when a style is built; a file that redefines "accent" thus recolours the
                    // built-in looks too.
                    _looks[name].update(look);
                });
            }
        });
    }
}

Theme::~Theme() = default;

// The theme's own names come first; only what isn't among them is parsed as a colour.
std::optional<Color> Theme::FindColor(std::string_view name) const {
    if (auto found = _colors.find(name); found != _colors.end()) return found->second;
    return ParseColor(name);
}

// The whole string is the key, so the same names in another order make another entry, as they
// must, since the order decides which look wins.
const Style& Theme::Find(std::string_view names) {
    if (auto found = _styles.find(names); found != _styles.end()) return found->second;
    Style style;
    // Apply fills `style` in place, so what the names before a mistake have set remains in it.
    Log::Guard("the theme", [&] { Apply(names, style); });
    return _styles.emplace(names, std::move(style)).first->second;
}

// With the built-in looks, "option chosen" starts from option, then takes fill and bold from
// chosen, while the alignment and the least height stay those of option.
void Theme::Apply(std::string_view names, Style& style) const {
    while (!names.empty()) {
        // At the last name find() gives npos, which min() cuts to the length. Two spaces in a row
        // yield an empty name, which is passed over below.
        size_t end = std::min(names.find(' '), names.size());
        auto name = names.substr(0, end);
        auto look = _looks.find(name);
        if (look != _looks.end())
            Apply(look->second, style);
        else if (!name.empty())
            throw std::runtime_error("no such style: " + std::string(name));
        // Drops the name and the space after it; the min() matters at the last name, where no
        // space follows and removing one more character would be undefined.
        names.remove_prefix(std::min(end + 1, names.size()));
    }
}

bool Theme::IsField(std::string_view key) { return kFields.contains(key) || kColors.contains(key); }

// Writes only the fields that the look mentions and leaves the others as they were, which is what
// lets looks be stacked. A throw stops it midway, with the earlier keys already written.
void Theme::Apply(const json& look, Style& style) const {
    for (auto& [key, value] : look.items()) {
        auto mistake = [&, &key = key, &value = value](const char* what) {
            return std::runtime_error(key + ": " + what + ": " + value.dump());
        };
        if (auto color = kColors.find(key); color != kColors.end()) {
            // A number or a list can't be a colour and ends in the same message as an unknown
            // name.
            auto found = value.is_string() ? FindColor(value.get<std::string>()) : std::nullopt;
            if (!found) throw mistake("no such colour");
            color->second(style) = *found;
        } else if (auto field = kFields.find(key); field != kFields.end()) {
            try {
                field->second(style, value);
            } catch (const std::exception&) {
                // Replaces the converter's own message, which wouldn't name the field, by one with
                // the key and the value as written.
                throw mistake("not a value for this");
            }
        }
    }
}

}  // namespace Engine
