/*
 * Checks the theme for readable contrast and for controls large enough to touch. The first test
 * walks through the styles in the file itself, so a new style is covered without a change here,
 * and then through fixed pairs of text and face. The second goes by fixed lists of kinds, which
 * need a new entry for each new kind.
 */
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "engine/device/Json.h"
#include "engine/ui/Style.h"

namespace Orvex {
namespace {

constexpr const char* kFile = "content/theme.json";

// As the guidelines for readable texts on the web define it.
float Contrast(const Color& a, const Color& b) {
    const auto light = [](const Color& color) {
        const auto linear = [](float v) {
            return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f);
        };
        return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b) + 0.05f;
    };
    // The lighter one goes on top, so the order of the arguments does not matter and the result is
    // at least 1. White on black gives 1.05 / 0.05 = 21.
    return std::max(light(a), light(b)) / std::min(light(a), light(b));
}

TEST(ThemeTest, TextsAreReadableOnEveryFace) {
    Theme theme(kFile);
    const nlohmann::json file = LoadJson(kFile);
    for (const auto& [name, look] : file["styles"].items()) {
        const Style style = theme.Find("label " + name);
        // A fill that is partly see-through has no fixed colour to measure against.
        if (style.fill.a < 1 || look.contains("size") || name == "toggle" || name == "slider")
            continue;  // without text on it
        const std::string on = name == "header" ? "label light" : "label " + name;
        EXPECT_GE(Contrast(theme.Find(on).text.color, style.fill), 4.5f) << name;
    }
    for (const char* face : {"screen", "card", "well", "button", "picked", "pay"})
        for (const char* text : {"muted", "link", "lacks"})
            EXPECT_GE(Contrast(theme.Find(text).text.color, theme.Find(face).fill), 4.5f)
                << text << " on " << face;
    for (const char* strong : {"wolf", "bear"})
        EXPECT_GE(Contrast(*theme.FindColor("onAccent"), *theme.FindColor(strong)), 4.5f) << strong;
}

TEST(ThemeTest, FingersHitEveryButton) {
    Theme theme(kFile);
    for (const char* kind :
         {"", "compact", "round", "square", "tool", "back", "close", "hud", "nav", "bubble", "link"}) {
        const Style& style = theme.Find(std::string("button ") + kind);
        // A width set by the style counts first; the minimum is used just where there is none.
        EXPECT_GE(style.width.value_or(style.minSize.x), 96) << kind;
        EXPECT_GE(style.height.value_or(style.minSize.y), 96) << kind;
    }
    for (const char* control : {"toggle", "toggle tab", "slider", "field", "dropdown", "option"})
        EXPECT_GE(theme.Find(control).minSize.y, 96) << control;
}

}  // namespace
}  // namespace Orvex
