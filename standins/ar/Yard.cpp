/*
 * Holds a yard made of boxes, balls and tubes and answers what a ray meets in it and how that
 * looks. The constructor and PutUp fill _things, and Sort then builds _groups, a tree of bounds
 * that Visit walks for Cast and Openness. Paint gives the colour of a surface, Light what falls on
 * it, Sky what is behind it all, and Disparity measures nearness for a whole picture. All these
 * only read, so several threads can ask at once as long as nobody puts anything up.
 */
#include "standins/ar/Yard.h"

#include <future>

#include "engine/render/Color.h"
#include "engine/render/Image.h"

namespace Orvex::StandIns {

using Engine::Ray;
using glm::vec2;
using glm::vec3;
using Thing = Yard::Thing;

namespace {

// Points from the ground to the sun. Its length is 1, so that a dot product with a normal is the
// cosine between them.
const vec3 kSun = glm::normalize(vec3(-0.55f, 0.72f, -0.42f));

// The same cell gives the same number from 0 to 1 each time, so patterns stay put between frames.
// Unsigned numbers let negative cells wrap round without overflow. The cell (0, 0, 0) gives 0.
float Hash(glm::ivec3 cell) {
    uint32_t h =
        uint32_t(cell.x) * 374761393u + uint32_t(cell.y) * 668265263u + uint32_t(cell.z) * 2246822519u;
    h = (h ^ h >> 13) * 1274126177u;
    return float((h ^ h >> 16) & 0xFFFF) / 65535.f;
}
// Soft spots between 0 and 1.
float Noise(const vec3& p) {
    // Blends the hashes of the eight cell corners around p. Rounding down first, and not just
    // cutting off, keeps cells right below zero: -0.3 lies in cell -1 with f = 0.7 and s = 0.784.
    const vec3 floor = glm::floor(p), f = p - floor, s = f * f * (3.f - 2.f * f);
    const glm::ivec3 c(floor);
    float sum = 0;
    for (int i = 0; i < 8; ++i) {
        const glm::ivec3 corner(i & 1, i >> 1 & 1, i >> 2);
        // With s = 0.784 the lower corner weighs 0.216 and the upper one 0.784. All eight weights
        // add up to 1, so the sum stays within 0 and 1.
        const vec3 w = glm::mix(1.f - s, s, vec3(corner));
        sum += Hash(c + corner) * w.x * w.y * w.z;
    }
    return sum;
}
// Turns about the upright axis by an angle given as cosine and sine. With (0, 1), a quarter turn,
// (1, 0, 0) becomes (0, 0, 1). A negated sine turns back.
vec3 Turned(const vec3& p, vec2 turn) {
    return {turn.x * p.x - turn.y * p.z, p.y, turn.y * p.x + turn.x * p.z};
}

// Returns the distance along the ray, or within if the thing is missed or farther off. The normal
// is written only on a hit. The ray is turned into the thing's own axes, so that the sums below
// needn't know about its turn.
float Meet(const Thing& thing, const Ray& ray, float within, vec3& normal) {
    const vec3 from = Turned(ray.origin - thing.center, thing.turn), way = Turned(ray.direction, thing.turn);
    vec3 n(0);
    float at = 0;
    if (thing.form == Thing::Box) {
        // Along an axis, both ends of the other sides are endlessly far away.
        const vec3 side = glm::mix(thing.half, -thing.half, glm::lessThan(way, vec3(0)));
        // Where the ray enters and leaves the space between each pair of sides. From z = -5 along
        // z at a box with half 1, that is 4 and 6.
        const vec3 near = -(from + side) / way, far = -(from - side) / way;
        at = std::max({near.x, near.y, near.z});
        // The box is entered when the last pair is, and missed if another pair has been left by
        // then. Written with a not, the first test also turns away NaN. A ray that starts inside
        // meets nothing.
        if (!(at > 1e-3f) || at >= within || at > std::min({far.x, far.y, far.z})) return within;
        // The pair entered last is the side that was hit, and its normal looks against the ray.
        const int axis = near.x >= at ? 0 : near.y >= at ? 1 : 2;
        n[axis] = way[axis] > 0 ? -1.f : 1.f;
    } else {
        // A tube is a ball without height, cut off above and below.
        const bool tube = thing.form == Thing::Tube;
        const vec3 scale(1 / thing.half.x, tube ? 0 : 1 / thing.half.y, 1 / thing.half.z);
        const vec3 o = from * scale, d = way * scale;
        const float a = glm::dot(d, d), b = glm::dot(o, d), c = glm::dot(o, o) - 1, root = b * b - a * c;
        // No root means that the ray passes by. For a tube a is 0 when the ray runs straight up or
        // down, which would divide by zero below.
        if (root < 0 || a == 0) return within;
        // The smaller root is the near side. For a unit ball seen from z = -5, a is 1, b -5 and c
        // 24, which gives 4.
        at = (-b - std::sqrt(root)) / a;
        const vec3 p = from + way * at;
        if (!(at > 1e-3f) || at >= within || (tube && std::abs(p.y) > thing.half.y)) return within;
        // Scaled twice, as the normal of a stretched ball leans towards its flatter sides. For a
        // tube the height falls out and it lies level.
        n = glm::normalize(p * scale * scale);
    }
    // Back from the thing's axes to those of the yard.
    normal = Turned(n, {thing.turn.x, -thing.turn.y});
    return at;
}

}  // namespace

Yard::Yard() {
    using T = Thing;
    // Takes full sizes and keeps halves. The power of 2.2 makes colours linear, so that light can
    // be multiplied in. The last value is the radius of a ball around the thing, which holds
    // however it is turned: about 18.4 for the paving.
    const auto add = [this](T::Form form, T::Skin skin, vec3 center, vec3 size, uint32_t rgb,
                            float degrees = 0) {
        const float turn = glm::radians(degrees);
        _things.push_back({form,
                           skin,
                           center,
                           size * 0.5f,
                           glm::pow(vec3(Engine::Rgb(rgb)), vec3(2.2f)),
                           {std::cos(turn), std::sin(turn)},
                           glm::length(size) * 0.5f});
    };
    const auto box = [&](T::Skin skin, vec3 center, vec3 size, uint32_t rgb, float degrees = 0) {
        add(T::Box, skin, center, size, rgb, degrees);
    };
    const auto bush = [&](vec3 at, float size, uint32_t rgb = 0x6C9A3F) {
        add(T::Ball, T::Leaves, at, vec3(size, size * 0.85f, size), rgb);
    };
    // The top is at -0.1 + 0.1 = 0, the ground on which all else stands.
    box(T::Paving, {0, -0.1f, 0}, {26, 0.2f, 26}, 0xB3A48E);

    // A house with a door, two windows and an awning.
    box(T::Plaster, {-0.5f, 1.75f, 8}, {13, 3.5f, 0.6f}, 0xF2DDB6);
    box(T::Plain, {-0.5f, 0.2f, 7.96f}, {13.1f, 0.4f, 0.64f}, 0xA99B8B);
    box(T::Plain, {-0.5f, 3.6f, 7.9f}, {13.8f, 0.22f, 1.3f}, 0x8A4B36);
    box(T::Plain, {1.3f, 1.12f, 7.69f}, {1.3f, 2.24f, 0.08f}, 0xF7F1E4);
    box(T::Planks, {1.3f, 1.06f, 7.66f}, {1.06f, 2.1f, 0.1f}, 0x2F7F74);
    add(T::Ball, T::Plain, {0.92f, 1.05f, 7.58f}, vec3(0.07f), 0xE9B949);
    box(T::Plain, {1.3f, 0.06f, 7.4f}, {1.7f, 0.12f, 0.6f}, 0xB8AEA0);
    for (const float x : {-1.7f, -4.4f, 4.0f}) {
        box(T::Plain, {x, 1.75f, 7.69f}, {1.24f, 1.44f, 0.08f}, 0xF7F1E4);
        // The panes reach from 0.51 to 0.03 on both sides of the middle and stand 0.03 before the
        // frame, which shows between them as a bar 0.06 wide.
        box(T::Glass, {x - 0.27f, 1.75f, 7.66f}, {0.48f, 1.2f, 0.08f}, 0x5D7E92);
        box(T::Glass, {x + 0.27f, 1.75f, 7.66f}, {0.48f, 1.2f, 0.08f}, 0x5D7E92);
        for (const float side : {-1.f, 1.f})
            box(T::Planks, {x + side * 0.86f, 1.75f, 7.66f}, {0.44f, 1.4f, 0.08f}, 0x4E86A8);
        box(T::Planks, {x, 0.93f, 7.55f}, {1.3f, 0.2f, 0.26f}, 0x9A6B43);
        for (int i = 0; i < 5; ++i)
            bush({x - 0.5f + float(i) * 0.25f, 1.08f, 7.52f}, 0.27f, i % 2 ? 0xD9657A : 0x6C9A3F);
    }
    box(T::Stripes, {1.3f, 2.62f, 7.2f}, {2.2f, 0.1f, 1.1f}, 0xC8443F);

    // Walls and what grows beside and behind them.
    box(T::Bricks, {6.6f, 0.6f, 2}, {0.3f, 1.2f, 12}, 0xB5654A);
    box(T::Plain, {6.6f, 1.24f, 2}, {0.42f, 0.1f, 12}, 0xD9D0C0);
    box(T::Planks, {-6.8f, 0.75f, 2}, {0.1f, 1.5f, 12}, 0xA57C52);
    for (int i = 0; i < 9; ++i)
        bush({-6.2f, 0.35f, -3 + float(i) * 1.25f}, 1.15f, i % 3 ? 0x5C8F3C : 0x7BA549);
    const auto tree = [&](vec3 at, float height) {
        add(T::Tube, T::Planks, at + vec3(0, height / 2, 0), {0.3f, height, 0.3f}, 0x7A5A3E);
        bush(at + vec3(0, height + 0.7f, 0), 2.6f);
        bush(at + vec3(0.8f, height + 0.1f, 0.3f), 1.9f, 0x5C8F3C);
        bush(at + vec3(-0.8f, height + 0.2f, -0.2f), 1.8f, 0x7BA549);
    };
    tree({8.6f, 0, 5.6f}, 2.7f);
    tree({9.2f, 0, 0.5f}, 3.1f);
    tree({-8.4f, 0, 6.5f}, 3);
    tree({-4.5f, 0, 11}, 4.2f);
    tree({4.6f, 0, 12}, 4.6f);
    // Behind the player: a wall with an open gate, and a street of trees.
    for (const float side : {-1.f, 1.f}) {
        box(T::Bricks, {side * 4.1f, 0.6f, -6.2f}, {5.4f, 1.2f, 0.3f}, 0xB5654A);
        box(T::Plain, {side * 4.1f, 1.24f, -6.2f}, {5.4f, 0.1f, 0.42f}, 0xD9D0C0);
        box(T::Plaster, {side * 1.3f, 0.85f, -6.2f}, {0.5f, 1.7f, 0.5f}, 0xF2DDB6);
        add(T::Ball, T::Plain, {side * 1.3f, 1.85f, -6.2f}, vec3(0.42f), 0xD9D0C0);
        bush({side * 3, 0.35f, -5.5f}, 1);
        bush({side * 4.3f, 0.4f, -5.4f}, 1.2f, 0x7BA549);
        tree({side * 5.6f, 0, -9}, 3);
        tree({side * 2.3f, 0, -12}, 3.6f);
    }

    // A bench, a table with a chair, planters and a lamp.
    for (int i = 0; i < 3; ++i)
        box(T::Plain, {-3.1f, 0.45f, 5.7f + float(i) * 0.15f}, {1.7f, 0.05f, 0.12f}, 0xB5804F);
    for (int i = 0; i < 2; ++i)
        box(T::Plain, {-3.1f, 0.68f + float(i) * 0.17f, 6.12f}, {1.7f, 0.12f, 0.05f}, 0xB5804F);
    for (const float x : {-3.75f, -2.45f}) {
        box(T::Plain, {x, 0.21f, 5.85f}, {0.07f, 0.43f, 0.42f}, 0x4A4F55);
        box(T::Plain, {x, 0.6f, 6.16f}, {0.07f, 0.6f, 0.05f}, 0x4A4F55);
    }
    add(T::Tube, T::Plain, {2.75f, 0.36f, 3.7f}, {0.08f, 0.72f, 0.08f}, 0x4A4F55);
    add(T::Tube, T::Plain, {2.75f, 0.02f, 3.7f}, {0.5f, 0.04f, 0.5f}, 0x4A4F55);
    box(T::Planks, {2.75f, 0.73f, 3.7f}, {0.8f, 0.045f, 0.8f}, 0xC08B57, 20);
    add(T::Tube, T::Plain, {2.68f, 0.81f, 3.75f}, {0.09f, 0.12f, 0.09f}, 0xF4F1EA);
    box(T::Planks, {3.7f, 0.44f, 4.1f}, {0.42f, 0.05f, 0.42f}, 0x2F7F74, -24);
    for (const vec2 leg : {vec2(3.52f, 3.92f), vec2(3.88f, 3.94f), vec2(3.52f, 4.28f), vec2(3.88f, 4.28f)})
        box(T::Plain, {leg.x, 0.21f, leg.y}, {0.035f, 0.42f, 0.035f}, 0x2F7F74);
    box(T::Planks, {3.9f, 0.7f, 4.17f}, {0.05f, 0.48f, 0.42f}, 0x2F7F74, -24);
    for (const vec3 at : {vec3(-0.2f, 0, 7.1f), vec3(2.75f, 0, 7.1f), vec3(5.6f, 0, 6.2f)}) {
        box(T::Planks, at + vec3(0, 0.22f, 0), {0.56f, 0.44f, 0.56f}, 0xA57C52);
        bush(at + vec3(0, 0.72f, 0), 0.8f, 0x5C8F3C);
        bush(at + vec3(0.05f, 1.08f, 0), 0.52f, 0x7BA549);
    }
    add(T::Tube, T::Plain, {-5.1f, 1.5f, 6.4f}, {0.09f, 3, 0.09f}, 0x3E4A52);
    add(T::Ball, T::Plain, {-5.1f, 3.1f, 6.4f}, vec3(0.36f), 0xFFF6DC);
    // Visit finds things only through the groups, so this comes after the last of them.
    Sort();
}

// The height follows from the picture's shape: 300 by 300 pixels at a width of 0.55 give halves of
// 0.275 both ways. The picture must not be empty. It is put up unturned, which Paint relies on,
// and reads rightly from the side of smaller z.
void Yard::PutUp(Engine::Image print, const vec3& center, float width) {
    const vec3 half(width / 2, width / 2 * float(print.size.y) / float(print.size.x), 0.012f);
    const vec3 wood(0.25f, 0.14f, 0.07f);
    const auto add = [this](Thing::Skin skin, vec3 at, vec3 half, vec3 color) {
        _things.push_back({Thing::Box, skin, at, half, color, {1, 0}, glm::length(half)});
    };
    add(Thing::Print, center, half, vec3(1));
    // Has to be done before the next add, while the print is still the last thing.
    _things.back().print = std::make_shared<const Engine::Image>(std::move(print));
    // A board that begins 0.02 behind the front of the print and shows 0.03 around it.
    add(Thing::Plain, center + vec3(0, 0, 0.02f), half + vec3(0.03f, 0.03f, 0), wood);
    // Posts from the ground up to the middle of the print, behind the board.
    for (const float side : {-0.7f, 0.7f})
        add(Thing::Plain, {center.x + side * half.x, center.y / 2, center.z + 0.05f},
            {0.02f, center.y / 2, 0.02f}, wood);
    Sort();
}

// Puts _things into a new order, so a Hit from before may point at another thing afterwards.
void Yard::Sort() {
    _groups.clear();
    Sort(0, int(_things.size()));
}

// Makes a group for the things from first up to end, then splits it into halves until no more than
// two are left. Groups lie in the order of a walk that goes down first. Five things give the
// ranges 0-5, 0-2, 2-5, 2-3 and 3-5, whose next are 5, 2, 5, 4 and 5.
void Yard::Sort(int first, int end) {
    // An index, since the vector may move as the parts are added.
    const size_t place = _groups.size();
    Engine::Bounds bounds;
    for (int i = first; i < end; ++i) {
        const Thing& thing = _things[size_t(i)];
        // A turned thing can stick out of its unturned box, so its reach is taken in all
        // directions instead.
        bounds.Add(
            Engine::Bounds::Around(thing.center, 2.f * (thing.turn.y == 0 ? thing.half : vec3(thing.reach))));
    }
    _groups.push_back({bounds, first, end, 0});
    if (end - first > 2) {
        const vec3 size = bounds.Size();
        const int axis = size.x > size.z ? 0 : 2, middle = (first + end) / 2;
        // Only the halves have to be right, so a full sort isn't needed.
        std::nth_element(_things.begin() + first, _things.begin() + middle, _things.begin() + end,
                         [axis](const Thing& a, const Thing& b) { return a.center[axis] < b.center[axis]; });
        _groups[place].end = first;  // its parts have the things
        Sort(first, middle);
        Sort(middle, end);
    }
    // The first group after this one and all its parts, where Visit goes on if the bounds aren't
    // met.
    _groups[place].next = int(_groups.size());
}

template <class Meets, class See>
void Yard::Visit(Meets meets, See see) const {
    // Needs no stack: a group that is met leads to its first part, which comes right after it, and
    // one that isn't is left out with all its parts. As next is always greater than i, the walk
    // ends.
    for (int i = 0; i < int(_groups.size());) {
        const Group& group = _groups[size_t(i)];
        const bool met = meets(group.bounds);
        for (int thing = group.first; met && thing < group.end; ++thing) see(_things[size_t(thing)]);
        i = met ? i + 1 : group.next;
    }
}

// The direction must have a length of 1, as distances are taken along it. If nothing is met, the
// thing is null and the distance is still within.
Yard::Hit Yard::Cast(const Ray& ray, float within) const {
    Hit nearest{within, {0, 1, 0}, nullptr};
    const vec3 pace = 1.f / ray.direction;
    const auto meets = [&](const Engine::Bounds& bounds) {
        const vec3 a = (bounds.min - ray.origin) * pace, b = (bounds.max - ray.origin) * pace;
        const vec3 in = glm::min(a, b), out = glm::max(a, b);
        // Goes by the nearest hit so far, so each hit spares the walk the groups that lie behind
        // it.
        return std::max({in.x, in.y, in.z, 0.f}) <= std::min({out.x, out.y, out.z, nearest.distance});
    };
    Visit(meets, [&](const Thing& thing) {
        const vec3 way = thing.center - ray.origin;
        const float along = glm::dot(way, ray.direction);
        // A cheap test against the ball around the thing. With the centre at (3, 0, 4) and a ray
        // along z, the squared distance is 25 - 16 = 9, so a reach of 2.9 is passed by.
        if (along < -thing.reach || glm::dot(way, way) - along * along > thing.reach * thing.reach) return;
        vec3 normal;
        const float at = Meet(thing, ray, nearest.distance, normal);
        if (at < nearest.distance) nearest = {at, normal, &thing};
    });
    return nearest;
}

vec3 Yard::Sky(const vec3& way) const {
    const float up = std::max(way.y, 0.f);
    vec3 sky = glm::mix(vec3(0.86f, 0.91f, 0.95f), vec3(0.3f, 0.55f, 0.85f), std::pow(up, 0.55f));
    // Spreads the clouds on a level sheet, so they crowd together towards the horizon. The 0.12
    // keeps the divisor from zero there and below.
    const vec3 high = way / std::max(up + 0.12f, 0.12f);
    const float cloud = 0.6f * Noise(high * 1.6f) + 0.3f * Noise(high * 3.7f) + 0.15f * Noise(high * 8.f);
    return glm::mix(sky, vec3(1), glm::smoothstep(0.5f, 0.8f, cloud) * 0.75f);
}

// Less in corners and close to things.
float Yard::Openness(const vec3& point, const vec3& normal) const {
    constexpr float kReach = 0.35f;
    // Looks from a point kReach off the surface, so a flat open surface doesn't darken itself: it
    // is just out of reach.
    const vec3 at = point + normal * kReach;
    float open = 1;
    const auto meets = [&](const Engine::Bounds& bounds) {
        return glm::all(glm::lessThan(bounds.min - kReach, at)) &&
               glm::all(glm::lessThan(at, bounds.max + kReach));
    };
    Visit(meets, [&](const Thing& thing) {
        const vec3 way = Turned(at - thing.center, thing.turn);
        // Zero inside the thing. Round things are taken as boxes of 0.8 of their size, which is
        // near enough for soft shade.
        const vec3 out = glm::max(glm::abs(way) - thing.half * (thing.form == Thing::Box ? 1.f : 0.8f), 0.f);
        const float far = glm::length(out);
        // From 0.45 when touching up to 1 at kReach, so there is no visible edge. Halfway it is
        // 0.725, and two such things give about 0.53.
        if (far < kReach) open *= 0.45f + 0.55f * far / kReach;
    });
    return open;
}

vec3 Yard::Paint(const Thing& thing, const vec3& p, const vec3& normal) const {
    // True near a whole number, where one stone, brick or plank ends and the next begins.
    const auto joint = [](float at, float width) { return std::abs(at - std::round(at)) < width; };
    vec3 color = thing.color;
    switch (thing.skin) {
        case Thing::Paving: {
            const float row = std::floor(p.z / 0.38f);
            // Every other row is moved by half a stone. The two widths below differ because stones
            // are 0.62 by 0.38: both come to about 0.014 on each side of the joint.
            const vec2 at(p.x / 0.62f + 0.5f * std::fmod(std::abs(row), 2.f), p.z / 0.38f);
            const float tone = Hash({int(std::floor(at.x)), int(row), 7});
            color *= vec3(0.7f, 0.72f, 0.74f) + tone * vec3(0.46f, 0.4f, 0.3f);
            const float spots = Noise(p * 6.f);
            if (joint(at.x, 0.022f) || joint(at.y, 0.036f))
                return glm::mix(color * 0.5f, vec3(0.16f, 0.2f, 0.08f),
                                glm::smoothstep(0.45f, 0.75f, Noise(p * 1.3f)));
            return color * (0.82f + 0.2f * spots + 0.08f * Noise(p * 40.f));
        }
        case Thing::Bricks: {
            // A wall that faces along x is laid out by z, any other by x, or its bricks would be
            // smeared into lines.
            const float along = std::abs(normal.x) > 0.5f ? p.z : p.x, row = std::floor(p.y / 0.1f);
            const float at = along / 0.26f + 0.5f * std::fmod(std::abs(row), 2.f);
            if (joint(at, 0.04f) || joint(p.y / 0.1f, 0.09f)) return vec3(0.72f, 0.68f, 0.62f);
            return color * (0.8f + 0.35f * Hash({int(std::floor(at)), int(row), 3}));
        }
        case Thing::Planks: {
            // On a broad side the thin axis hardly changes, so the sum follows the height and the
            // boards lie level, each 0.13 high. On top the height stands still and the other axis
            // divides them.
            const float at = (thing.half.x > thing.half.z ? p.z + p.y : p.x + p.y) / 0.13f;
            return color * (joint(at, 0.05f) ? 0.55f : 0.88f + 0.2f * Hash({int(std::floor(at)), 1, 1}));
        }
        case Thing::Leaves: {
            const float spots = Noise(p * 17.f), patches = Noise(p * 5.f);
            return color * (0.45f + 0.75f * spots + 0.25f * patches);
        }
        case Thing::Plaster:
            return color * (0.95f + 0.07f * Noise(p * vec3(1.7f, 3, 1.7f)));
        case Thing::Print: {
            // From the yard to pixels, with y turned over because rows count downwards. The middle
            // gives 0.5, which is pixel 150 of 300. The far edge would give 300, hence the clamp.
            const vec2 at = vec2(p.x - thing.center.x, thing.center.y - p.y) / vec2(thing.half) * 0.5f + 0.5f;
            const glm::ivec2 size = thing.print->size,
                             pixel = glm::clamp(glm::ivec2(at * vec2(size)), {0, 0}, size - 1);
            const uint8_t* ink = thing.print->At(pixel.x, pixel.y);
            return vec3(ink[0], ink[1], ink[2]) / 255.f * 0.9f;
        }
        case Thing::Stripes:
            return int(std::floor(p.x / 0.22f)) & 1 ? color : vec3(0.95f, 0.93f, 0.88f);
        default:
            return color;
    }
}

vec3 Yard::Light(const vec3& point, const vec3& normal) const {
    const float facing = glm::dot(normal, kSun);
    // From the sun, so that what lies within something else is dark too.
    constexpr float kFar = 30;
    // The point is lifted by 0.002, so its own surface lies just beyond kFar and doesn't shade it.
    // Surfaces turned away from the sun need no ray.
    const bool lit = facing > 0 && !Cast({point + normal * 2e-3f + kSun * kFar, -kSun}, kFar);
    const vec3 sky = glm::mix(vec3(0.36f, 0.33f, 0.3f), vec3(0.5f, 0.58f, 0.68f), normal.y * 0.5f + 0.5f);
    return sky * Openness(point, normal) + (lit ? vec3(1.25f, 1.12f, 0.9f) * facing : vec3(0));
}

// The point runs from 0 to 1, with (0, 0) at the upper left. The middle gives (0, 0, 1), straight
// ahead. Cast needs the length of 1.
Ray Yard::Lens::RayAt(vec2 point, float aspect) const {
    const vec3 way((point.x * 2 - 1) * tall * aspect, (1 - point.y * 2) * tall, 1);
    return {vec3(pose[3]), glm::normalize(glm::mat3(pose) * way)};
}

std::vector<float> Yard::Disparity(const Lens& lens, glm::ivec2 size) const {
    std::vector<float> values(size_t(size.x) * size.y);
    const vec3 forward(lens.pose[2]);
    // Each worker takes every fourth row from its own first one, so no two write to the same place
    // and no lock is needed. Near and far parts of the picture are shared out evenly.
    const auto measure = [&](int first, int step) {
        for (int y = first; y < size.y; y += step)
            for (int x = 0; x < size.x; ++x) {
                const Ray ray = lens.RayAt(vec2(x, y) / vec2(size), float(size.x) / float(size.y));
                // One over the depth straight ahead, not over the length of the ray. A wall at 5
                // in the middle gives 0.2. Where nothing is met, the distance of 100 gives 0.01
                // there, so nothing is divided by zero.
                values[size_t(y) * size.x + x] =
                    1 / (Cast(ray, 100).distance * glm::dot(ray.direction, forward));
            }
    };
    constexpr int kWorkers = 4;
    std::vector<std::future<void>> others;
    for (int i = 1; i < kWorkers; ++i) others.push_back(std::async(std::launch::async, measure, i, kWorkers));
    measure(0, kWorkers);
    // Waits for all of them, since they write into values and read lens by reference.
    for (auto& other : others) other.get();
    return values;
}

}  // namespace Orvex::StandIns
