/*
 * Keeps the built-in icons as small text programs and turns them into bitmaps. Draw has Read split
 * the text into steps, then walks all steps for each pixel with one running signed distance,
 * negative inside. Shapes are joined to it or cut from it, and a colour step paints what has
 * gathered so far and starts afresh. The final distance also gives the soft edge, so one sample
 * per pixel is enough.
 */
#include "engine/render/Icons.h"

#include "engine/render/Color.h"

#include <charconv>

namespace Engine {

namespace {

constexpr Icon kIcons[] = {
    {"close", "line 3 6 6 18 18 line 3 18 6 6 18"},
    {"back", "line 3 15 5 8 12 15 19"},
    {"check", "line 3.2 5 12.5 10 17.5 19 7"},
    {"plus", "line 3.2 12 5 12 19 line 3.2 5 12 19 12"},
    {"minus", "line 3.2 5 12 19 12"},
    {"settings",
     "disc 12 12 7.2 line 4 12 3.5 12 20.5 line 4 3.5 12 20.5 12 line 4 6 6 18 18 line 4 18 6 6 18 cut disc "
     "12 12 3.2"},
    {"menu", "line 2.6 4.5 6 19.5 6 line 2.6 4.5 12 19.5 12 line 2.6 4.5 18 19.5 18"},
    {"up", "line 3 12 19 12 6 line 3 6 11 12 5 18 11"},
    {"down", "line 3 12 5 12 18 line 3 6 13 12 19 18 13"},
    {"left", "line 3 19 12 6 12 line 3 11 6 5 12 11 18"},
    {"right", "line 3 5 12 18 12 line 3 13 6 19 12 13 18"},
    {"star", "fill 1 12 3 14.6 8.9 21 9.5 16.2 13.8 17.6 20.1 12 16.8 6.4 20.1 7.8 13.8 3 9.5 9.4 8.9"},
    {"lock",
     "ring 12 7.6 5 2.4 cut box 6 8 12 14 0 add line 2.4 8.2 8 8.2 12 line 2.4 15.8 8 15.8 12 box 4.5 10 15 "
     "11.5 2.5 cut disc 12 14.7 1.7 line 1.6 12 15 12 17.8"},
    {"location", "disc 12 9.5 7.3 fill 0.6 6 14 18 14 12 21.8 cut disc 12 9.5 2.8"},
    {"person", "disc 12 7.5 4.5 box 4 13.8 16 14 7 cut box 0 21 24 9 0"},
    {"people",
     "disc 16.5 8 3.4 box 11.5 12.8 11.5 13 5 cut disc 8.5 8 5.6 box 0.8 12.2 15.6 14 7 add disc 8.5 8 4.1 "
     "box 2.2 13.6 "
     "12.8 12 6 cut box 0 20.5 24 9 0"},
    {"chat",
     "box 2.5 4 19 13 4 fill 0.6 6.5 15 12.5 15 6.5 20.8 cut disc 8 10.5 1.3 disc 12 10.5 1.3 disc 16 10.5 "
     "1.3"},
    {"trophy",
     "ring 6.5 7.5 3.8 1.8 ring 17.5 7.5 3.8 1.8 box 6 3 12 4 1 box 6 3 12 11.5 5.5 line 2.6 12 13 12 18 box "
     "7 18 10 3.2 1.4"},
    {"dice1", "box 3 3 18 18 4.5 cut disc 12 12 2"},
    {"dice2", "box 3 3 18 18 4.5 cut disc 16 8 2 disc 8 16 2"},
    {"dice3", "box 3 3 18 18 4.5 cut disc 16.5 7.5 1.9 disc 12 12 1.9 disc 7.5 16.5 1.9"},
    {"dice4", "box 3 3 18 18 4.5 cut disc 8 8 1.9 disc 16 8 1.9 disc 8 16 1.9 disc 16 16 1.9"},
    {"dice5",
     "box 3 3 18 18 4.5 cut disc 7.6 7.6 1.8 disc 16.4 7.6 1.8 disc 12 12 1.8 disc 7.6 16.4 1.8 disc 16.4 "
     "16.4 1.8"},
    {"dice6",
     "box 3 3 18 18 4.5 cut disc 8 7 1.7 disc 16 7 1.7 disc 8 12 1.7 disc 16 12 1.7 disc 8 17 1.7 disc 16 17 "
     "1.7"},
    {"card", "box 5 2.5 14 19 2.6 cut fill 0.5 12 7.6 15 12 12 16.4 9 12"},
    {"coin", "#E9AE24 disc 12 12 10 #F8D25C disc 12 12 7.6 #E9AE24 fill 0.6 12 8 15 12 12 16 9 12"},
    {"brick",
     "#B9482C box 2 4.5 20 15 1.5 #D9694A box 3 5.5 11 3.8 0.8 box 15.2 5.5 5.8 3.8 0.8 box 3 10.2 5.8 3.8 "
     "0.8 box 10 10.2 "
     "11 3.8 0.8 box 3 14.9 11 3.6 0.8 box 15.2 14.9 5.8 3.6 0.8"},
    {"grain",
     "#C98A1B line 1.6 12 22 12 7 #EDB63A line 3.4 12 3.8 12 5.6 line 3.4 8 7 9.3 9.3 line 3.4 16 7 14.7 9.3 "
     "line 3.4 7.6 11.2 "
     "9.2 13.5 line 3.4 16.4 11.2 14.8 13.5 line 3.4 7.6 15.4 9.2 17.7 line 3.4 16.4 15.4 14.8 17.7"},
    {"lumber",
     "#7A4A26 disc 7 16 5 disc 17 16 5 disc 12 7.4 5 #D8A468 disc 7 16 3.6 disc 17 16 3.6 disc 12 7.4 3.6 "
     "#B07A42 ring 7 16 2 "
     "0.9 ring 17 16 2 0.9 ring 12 7.4 2 0.9"},
    {"ore",
     "#66707F fill 1 3 17.5 6 9 11.5 5 17.5 7.5 21 14 19 19.5 7 20 #8E99A8 fill 0.6 6.8 9.6 11.5 5.4 16.8 "
     "7.9 12.6 11.6 #B5BECA "
     "fill 0.6 13.2 12.6 17.2 8.8 20.2 14 16 16"},
    {"wool",
     "#4B423B line 2 8.5 16 8.5 20.5 line 2 14.5 16 14.5 20.5 #CFC7B6 disc 7 12 4.6 disc 11.5 8.8 5 disc 16 "
     "12 4.6 disc 11.5 "
     "14 5 #F4EFE4 disc 7 11.6 3.8 disc 11.5 8.6 4.2 disc 15.6 11.6 3.8 disc 11.5 13.4 4.2 #4B423B fill 1.8 "
     "18.2 9 20.4 12.4 "
     "18.8 13"},
    {"house", "fill 1 12 3.8 21 11.8 3 11.8 box 5 10 14 11 1.4 cut box 9.8 14 4.4 8 1"},
    {"road",
     "fill 0.8 8.5 3.5 15.5 3.5 21 20.5 3 20.5 cut line 1.6 12 5 12 7.4 line 1.8 12 10.6 12 13.4 line 2 12 "
     "17 12 20.4"},
    {"clock", "disc 12 12 9.8 cut line 2.2 12 6.6 12 12 15.6 14.4"},
    {"camera", "box 2.5 6.5 19 13.5 3 fill 1 9 5 15 5 16.5 8 7.5 8 cut disc 12 13 4.4 add disc 12 13 2.6"},
    {"trash",
     "line 2.2 4.8 6.2 19.2 6.2 box 9 2.8 6 4 1.2 fill 1 6.8 9 17.2 9 16.4 20.2 7.6 20.2 cut line 1.4 10.2 "
     "11.4 10.4 18 line 1.4 13.8 11.4 13.6 18"},
    {"info", "disc 12 12 9.8 cut disc 12 7.5 1.5 line 2.6 12 11.4 12 16.8"},
    {"warning", "fill 1.6 12 4.2 20.6 19.2 3.4 19.2 cut line 2.3 12 9.4 12 13.6 disc 12 17.2 1.4"},
    {"search", "ring 10.5 10.5 7.5 2.7 line 3.2 16 16 20.2 20.2"},
    {"play", "fill 1.6 7.8 5.6 18.6 12 7.8 18.4"},
    {"pause", "box 6 4.5 4.4 15 1.4 box 13.6 4.5 4.4 15 1.4"},
    {"skip", "fill 1.2 4 6 11 12 4 18 fill 1.2 12 6 19 12 12 18"},
    {"gift",
     "box 3 8 18 4.6 1.2 box 4.4 13.6 15.2 7.8 1.6 ring 8.8 5.6 3.2 1.7 ring 15.2 5.6 3.2 1.7 cut line 1.6 "
     "12 8 12 22"},
    {"wolf", "fill 0.8 3.6 3.4 9 7.4 15 7.4 20.4 3.4 19.4 13 12 21 4.6 13 cut disc 8.8 12 1.3 disc 15.2 12 1.3"},
    {"bear",
     "disc 6 6.6 3.6 disc 18 6.6 3.6 disc 12 12.8 8.4 cut disc 8.8 11.4 1.3 disc 15.2 11.4 1.3 disc 12 15.8 2"},
    {"eagle",
     "disc 10.4 9.6 6.8 fill 0.6 14.6 6 22 10.6 15.4 13.4 fill 0.8 4.6 12 15 13.4 12.6 21 3.4 21 cut disc 12.4 8.6 "
     "1.5"},
    {"rank1", "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 12 1.9"},
    {"rank2", "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 9 12 1.8 disc 15 12 1.8"},
    {"rank3", "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 8.6 1.7 disc 8.6 14 1.7 disc 15.4 14 1.7"},
    {"rank4",
     "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 7.4 1.6 disc 12 16.6 1.6 disc 7.4 12 1.6 disc 16.6 12 1.6"},
    {"rank5",
     "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 7 1.5 disc 12 17 1.5 disc 7 12 1.5 disc 17 12 1.5 disc 12 12 "
     "1.5"},
    {"hammer", "line 2.6 12 9 12 22 fill 1 5 3.4 16.4 3.4 20.4 8.4 5 9.4"},
    {"heart", "disc 7.6 8.8 4.9 disc 16.4 8.8 4.9 fill 0.8 4.8 12.2 7.6 8 12 8.6 16.4 8 19.2 12.2 12 19.8"},
    {"flag", "line 2.2 5.5 3.5 5.5 21 fill 0.8 7.6 4.4 19.6 4.4 16.4 8.8 19.6 13.2 7.6 13.2"},
};

// Disc to Line have a distance of their own; Cut, Add and Color only change how Draw treats the
// shapes after them.
enum class Step : uint8_t { Disc, Ring, Box, Fill, Line, Cut, Add, Color };

struct Shape {
    Step step;
    // Room for 13 points: one number for the width or radius and 26 for coordinates. Read does not
    // check the limit, so longer outlines in the table need a larger array.
    std::array<float, 28> n{};
    int count = 0;
    Color color{1, 1, 1, 1};
};

// A word starting with # becomes a colour step, one starting with a letter a shape or mode, and
// the rest are numbers added to the latest step. The text must therefore not begin with a number,
// as there would be no step to take it.
std::vector<Shape> Read(std::string_view text) {
    static constexpr std::pair<std::string_view, Step> kSteps[] = {
        {"disc", Step::Disc}, {"ring", Step::Ring}, {"box", Step::Box}, {"fill", Step::Fill},
        {"line", Step::Line}, {"cut", Step::Cut},   {"add", Step::Add},
    };
    std::vector<Shape> shapes;
    while (!text.empty()) {
        std::string_view word = text.substr(0, text.find(' '));
        // Takes the space along with the word; the minimum is for the last word, which has none
        // after it.
        text.remove_prefix(std::min(word.size() + 1, text.size()));
        if (word.starts_with('#')) {
            shapes.push_back({.step = Step::Color, .color = ParseColor(word).value_or(kWhite)});
        } else if (std::isalpha(uint8_t(word[0]))) {
            for (auto& [name, step] : kSteps)
                if (name == word) shapes.push_back({.step = step});
        } else {
            Shape& shape = shapes.back();
            std::from_chars(word.data(), word.data() + word.size(), shape.n[shape.count++]);
        }
    }
    return shapes;
}

// Finds the nearest point by projecting p onto the line and clamping the share to the segment.
// From (0, 0) to (4, 0), p = (5, 3) gives 20 / 16 = 1.25, clamped to 1, so the distance is
// measured to the end (4, 0). The ends must differ, or the division is zero by zero.
float ToSegment(glm::vec2 p, glm::vec2 a, glm::vec2 b) {
    glm::vec2 way = b - a;
    return glm::length(p - a - way * glm::clamp(glm::dot(p - a, way) / glm::dot(way, way), 0.f, 1.f));
}

// Below zero inside.
float Distance(const Shape& shape, glm::vec2 p) {
    auto& n = shape.n;
    // Number 0 is the width or radius, so point i starts at 1 + 2i; seven numbers make three
    // points.
    auto point = [&](int i) { return glm::vec2(n[1 + 2 * i], n[2 + 2 * i]); };
    int points = (shape.count - 1) / 2;
    float distance = 1e9f;
    switch (shape.step) {
        case Step::Disc:
            return glm::length(p - glm::vec2(n[0], n[1])) - n[2];
        case Step::Ring:
            // The radius is the outer one and the band lies inside it. With radius 5 and width 2.4
            // the middle is at 3.8, where the result is -1.2; at 2.6 and at 5 it is 0.
            return std::abs(glm::length(p - glm::vec2(n[0], n[1])) - n[2] + n[3] / 2) - n[3] / 2;
        case Step::Box: {
            // Moves the origin to the box's centre and folds all four corners into one, then
            // measures from the centre of that corner's arc. For "box 6 4.5 4.4 15 1.4" the centre
            // gives q = (-0.8, -6.1), so the result is -0.8 - 1.4 = -2.2, half the width.
            glm::vec2 half = glm::vec2(n[2], n[3]) / 2.f,
                      q = glm::abs(p - glm::vec2(n[0], n[1]) - half) - half + n[4];
            return std::min(std::max(q.x, q.y), 0.f) + glm::length(glm::max(q, 0.f)) - n[4];
        }
        case Step::Line:
            for (int i = 0; i + 1 < points; ++i)
                distance = std::min(distance, ToSegment(p, point(i), point(i + 1)));
            // Taking off half the width from the distance to the path also rounds its ends and
            // joints.
            return distance - n[0] / 2;
        case Step::Fill: {
            bool inside = false;
            // j trails i and starts at the last point, which closes the outline.
            for (int i = 0, j = points - 1; i < points; j = i++) {
                glm::vec2 a = point(i), b = point(j);
                distance = std::min(distance, ToSegment(p, a, b));
                // Each edge crossed on the way right from p flips the answer, so an odd count
                // means inside. The first test also rules out level edges, which would divide by
                // zero.
                if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
                    inside = !inside;
            }
            // Taking off the radius grows the outline by that much and rounds its outer corners.
            return (inside ? -distance : distance) - n[0];
        }
        default:
            return distance;
    }
}

}  // namespace

std::span<const Icon> AllIcons() { return kIcons; }

// Replaces all of `to`: four bytes a pixel for a coloured icon, else one byte of coverage, top row
// first.
void Icon::Draw(int size, GlyphBitmap& to) const {
    std::vector<Shape> steps = Read(shapes);
    to = {.size = {size, size}, .colored = IsColored()};
    to.pixels.reserve(size_t(size) * size * (to.colored ? 4 : 1));
    // Grid units per pixel, 0.5 at size 48. Sampling at pixel centres puts the first one at 0.25
    // there.
    float unit = 24.f / float(size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            glm::vec2 p = (glm::vec2(x, y) + 0.5f) * unit;
            glm::vec4 pixel(0), color(1);
            float distance = 1e9f;
            bool cuts = false;
            // In pixels, the edge covers half, and half a pixel further in or out gives all or
            // nothing. At size 48 a distance of 0.125 is a quarter pixel, which covers 0.25. The
            // pixel starts at zero, so colours at the rim come out already scaled by their
            // coverage.
            auto lay = [&] { pixel = glm::mix(pixel, color, glm::clamp(0.5f - distance / unit, 0.f, 1.f)); };
            for (const Shape& shape : steps) {
                if (shape.step == Step::Color) {
                    // Paints the shapes of the previous colour before it is replaced. Resetting
                    // the distance afterwards keeps later cuts from reaching into layers already
                    // painted; at the very first step it is still 1e9, so nothing is laid.
                    lay();
                    color = shape.color;
                    distance = 1e9f;
                    cuts = false;
                } else if (shape.step == Step::Cut || shape.step == Step::Add) {
                    cuts = shape.step == Step::Cut;
                } else {
                    float d = Distance(shape, p);
                    // The smaller distance joins two shapes. For a cut, the negated distance is
                    // positive inside the cutting shape, so the larger one pushes those points
                    // outside.
                    distance = cuts ? std::max(distance, -d) : std::min(distance, d);
                }
            }
            // The last colour has no colour step after it to paint it.
            lay();
            uint32_t packed = PackColor(pixel);
            // Starting at 3 keeps the alpha byte alone for an icon without colours.
            for (int c = to.colored ? 0 : 3; c < 4; ++c) to.pixels.push_back(uint8_t(packed >> (8 * c)));
        }
}

}  // namespace Engine
