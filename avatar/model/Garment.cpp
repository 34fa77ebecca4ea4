/*
 * Builds the mesh of a wardrobe item from its JSON description. Each public call but the last
 * shapes surfaces around the standing body, often as rings of points that Sheet joins, ties their
 * vertices to joints and passes them to Sew, or to SewPair for things that come in two. Sew
 * gathers them in a cloth mesh and a skin mesh, which grow from call to call. Finish joins the two
 * and moves the cloth out, so it has to come last. The left of the body is at negative x, and
 * pairs are modelled there and then mirrored.
 */
#include "avatar/model/Garment.h"

#include <functional>

#include <glm/gtc/constants.hpp>
#include <nlohmann/json.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Shapes.h"

namespace Orvex {

using Body::Joint;
using glm::vec2;
using glm::vec3;

struct Garment::Dye {
    // "C8443F", "dye", "skin" or a shade of these: "dye*CFCFCF".
    Dye(const char* text) : Dye(std::string(text)) {}
    // The flags must be read before the text is cut down to its hex digits. "dye*CFCFCF" has its
    // star at 3, so "CFCFCF" is left; a plain "dye" or "skin" gets white as its shade.
    Dye(std::string text) : dyed(text.starts_with("dye")), skin(text.starts_with("skin")) {
        if (dyed || skin) {
            const size_t shade = text.find('*');
            text = shade == text.npos ? "FFFFFF" : text.substr(shade + 1);
        }
        // Throws if the text does not begin with a hex number, so a misspelt colour stops the
        // building of the item.
        color = Rgb(uint32_t(std::stoul(text, nullptr, 16)));
    }
    bool dyed, skin;
    Color color;
};

namespace {

using Json = nlohmann::json;

// A single number fills all three components. A short list replaces only the first ones: [0.4]
// over a fallback of (0.5, -0.1, 1) gives (0.4, -0.1, 1).
vec3 ReadVector(const Json& from, const char* key, vec3 fallback = vec3(0)) {
    if (!from.contains(key)) return fallback;
    const Json& value = from[key];
    if (value.is_number()) return vec3(value.get<float>());
    for (int i = 0; i < int(value.size()) && i < 3; ++i) fallback[i] = value[size_t(i)].get<float>();
    return fallback;
}

Mesh::Bond Held(Joint joint) { return {uint8_t(joint), uint8_t(joint)}; }
// The share is how much of the higher joint a vertex follows, kept as a byte: 0.5 becomes 127, and
// whatever lies outside 0 to 1 is held at the nearer end.
Mesh::Bond Between(Joint low, Joint high, float share) {
    return {uint8_t(low), uint8_t(high), uint8_t(std::clamp(share, 0.f, 1.f) * 255)};
}
bool IsLeft(Joint joint) {
    return joint == Joint::ArmL || joint == Joint::ElbowL || joint == Joint::LegL || joint == Joint::KneeL;
}
// Relies on the order of the enum: from ArmL to KneeR there are only limbs, and each right joint
// comes two places after its left one. Joints outside that range have no twin and stay as they
// are.
uint8_t OtherSide(uint8_t joint) {
    if (joint < uint8_t(Joint::ArmL) || joint > uint8_t(Joint::KneeR)) return joint;
    return uint8_t(IsLeft(Joint(joint)) ? joint + 2 : joint - 2);
}

// Width and depth are radii, since they are multiplied by the sine and cosine from Around.
struct Ring {
    float height, width, depth;
};

// Side 0 gives (0, 1), and a quarter of the way round gives (1, 0). The turn is a fraction of one
// side, so 0.5 puts the points between those of an unturned ring.
vec2 Around(int side, int sides, float turn = 0) {  // begins at the front
    const float angle = (float(side) + turn) / float(sides) * glm::two_pi<float>();
    return {std::sin(angle), std::cos(angle)};
}
// 0 at the front, 1 at the back.
float Aside(vec2 way) { return std::acos(std::clamp(way.y, -1.f, 1.f)) / glm::pi<float>(); }

// Outlines of flat spots, clockwise as seen from the front.
std::vector<vec2> Oval(vec2 size, int corners) {
    // Counting down reverses the direction of Around, so that these points run the same way round
    // as those of Arc and Spot can use either.
    std::vector<vec2> outline;
    for (int i = 0; i < corners; ++i) outline.push_back(Around(corners - i, corners) * size);
    return outline;
}
// Half its width, how far its middle is bent up, half its thickness, how much higher it is at x = 1.
std::vector<vec2> Arc(const Json& shape, float side = 1) {
    // The lean changes sign with the side, which makes the arc on the left a mirror image of the
    // one on the right.
    const float half = shape[0], bend = shape[1], thick = shape[2],
                lean = shape.size() > 3 ? shape[3].get<float>() * side : 0;
    std::vector<vec2> outline;
    constexpr int kSteps = 6;
    for (float edge : {1.f, -1.f})
        for (int i = 0; i <= kSteps; ++i) {
            // The first pass draws the upper edge from x = 1 to -1, the second the lower edge
            // back. The thickness shrinks to 0.35 at the tips. With bend 0.06 and thickness 0.04
            // the middle reaches from 0.02 to 0.10.
            const float x = edge * (1 - 2 * float(i) / kSteps), round = std::sqrt(1 - x * x);
            outline.emplace_back(x * half,
                                 bend * (1 - x * x) + lean * x + edge * thick * (0.35f + 0.65f * round));
        }
    return outline;
}

// Rows of points around something, the lowest row first.
Mesh Sheet(int rows, int sides, bool flat, const std::function<vec3(int, int)>& point) {
    Mesh mesh;
    for (int row = 0; row < rows; ++row)
        for (int side = 0; side < sides; ++side) mesh.vertices.push_back(point(row, side));
    for (int row = 1; row < rows; ++row)
        for (int side = 0; side < sides; ++side) {
            // The modulo joins the last side to the first, so each row is a closed loop.
            const auto here = uint32_t(row * sides + side), next = uint32_t(row * sides + (side + 1) % sides),
                       down = uint32_t(sides);
            // Triangles with two equal corners have no area and would give no usable normal. They
            // arise where a ring has shrunk to a point, as at the tips of the arms in Dress.
            for (auto [a, b, c] : {std::array{here - down, next, here}, {here - down, next - down, next}})
                if (mesh.vertices[a] != mesh.vertices[b] && mesh.vertices[b] != mesh.vertices[c] &&
                    mesh.vertices[c] != mesh.vertices[a])
                    mesh.triangles.insert(mesh.triangles.end(), {a, b, c});
        }
    // Shared vertices get smooth normals. For a flat look every triangle receives three vertices
    // of its own, so its normal isn't blended with its neighbours'. The new vertices carry no
    // bonds, therefore bonds are set after this.
    if (!flat) return std::move(mesh.RecalculateNormals());
    Mesh faces;
    for (uint32_t index : mesh.triangles) {
        faces.triangles.push_back(uint32_t(faces.vertices.size()));
        faces.vertices.push_back(mesh.vertices[index]);
    }
    return std::move(faces.RecalculateNormals());
}

}  // namespace

// A piece of the body's surface: width and depth at each height.
struct Garment::Part {
    // Heights must rise strictly from ring to ring and there must be at least two, because Dress
    // divides by the difference of neighbours.
    std::vector<Ring> rings;
    int sides;
    // Start may be the higher one: arms and legs are counted downwards, so that a sleeve or a
    // trouser leg grows from the body outwards.
    float start, end;  // the heights that a row calls 0 and 1
    Mesh::Bond (*bond)(float height);
    float aside = 0;  // one of a pair: how far it is from the middle
};
const std::map<std::string, Garment::Part>& Garment::Parts() {
    static const std::map<std::string, Part> kParts{
        {"Torso",
         {{{1.6f, 0.01f, 0.01f},
           {1.64f, 0.3f, 0.25f},
           {1.75f, 0.52f, 0.4f},
           {2.0f, 0.78f, 0.6f},
           {2.3f, 0.89f, 0.74f},
           {2.9f, 0.87f, 0.74f},
           {3.4f, 0.84f, 0.69f},
           {3.8f, 0.83f, 0.65f},
           {4.05f, 0.77f, 0.57f},
           {4.26f, 0.6f, 0.5f},
           {4.38f, 0.4f, 0.4f},
           {4.75f, 0.36f, 0.36f}},
          12,
          1.62f,
          4.4f,
          [](float h) {
              // Both halves agree at 2.75, where the vertex belongs wholly to the belly, so the
              // skin doesn't tear there. At 2.1 it is all hips, at 3.4 all chest, and at 3.075
              // half belly and half chest.
              return h < 2.75f ? Between(Joint::Hips, Joint::Belly, (h - 2.1f) / 0.65f)
                               : Between(Joint::Belly, Joint::Chest, (h - 2.75f) / 0.65f);
          }}},
        {"Arm",
         {{{1.88f, 0.01f, 0.01f},
           {1.93f, 0.21f, 0.2f},
           {2.1f, 0.33f, 0.31f},
           {2.3f, 0.33f, 0.31f},
           {2.48f, 0.25f, 0.25f},
           {2.9f, 0.28f, 0.28f},
           {3.3f, 0.3f, 0.3f},
           {3.85f, 0.31f, 0.33f},
           {4.05f, 0.25f, 0.28f},
           {4.2f, 0.01f, 0.01f}},
          8,
          4.22f,
          2.5f,
          [](float h) { return Between(Joint::ElbowL, Joint::ArmL, (h - 3.0f) / 0.4f); },
          0.8f}},
        {"Leg",
         {{{0.3f, 0.3f, 0.3f},
           {0.6f, 0.32f, 0.32f},
           {1.15f, 0.37f, 0.38f},
           {1.7f, 0.44f, 0.49f},
           {2.0f, 0.45f, 0.57f},
           {2.2f, 0.42f, 0.58f},
           {2.4f, 0.2f, 0.3f}},
          9,
          2.2f,
          0.35f,
          [](float h) { return Between(Joint::KneeL, Joint::LegL, (h - 0.95f) / 0.4f); },
          0.44f}},
    };
    return kParts;
}

// A colour and a thickness over a part of the body, by height.
struct Garment::Cover {
    // These are heights on the body, already converted from the fractions in a row. The thickness
    // is added to both radii, so 0 lies on the body itself.
    float low, high, thick;
    Dye dye;
};

// Everything on the face follows the surface of the head.
struct Garment::Skull {
    explicit Skull(const Json& face)
        : size(ReadVector(face, "size", Body::kHeadSize)), jaw(face.value("jaw", 0.16f)) {}
    // Takes a height from -1 at the chin to 1 at the crown. Only the lower half gets narrower:
    // with a jaw of 0.16 the factor is 0.96 at -0.5 and 0.84 at the chin.
    float Narrow(float up) const { return up < 0 ? 1 - jaw * up * up : 1; }
    vec3 Toward(vec3 way) const {
        way = glm::normalize(way);
        return Body::kHead + way * size * vec3(Narrow(way.y), 1, Narrow(way.y));
    }
    // Solves the same squeezed ellipsoid as Toward for z, given x and y from the middle of the
    // head. The limits on the height and the floor of 0.05 keep the root real for points beyond
    // the outline of the head. The distance above is added along z, not along the normal.
    vec3 Front(vec2 at, float above) const {
        const float up = std::clamp(at.y / size.y, -0.95f, 0.95f), narrow = Narrow(up),
                    x = at.x / (size.x * narrow);
        return Body::kHead +
               vec3(at, size.z * narrow * std::sqrt(std::max(0.05f, 1 - up * up - x * x)) + above);
    }
    vec3 size;
    float jaw;
};

// One closed surface: at each height the last cover gives thickness and colour.
void Garment::Dress(const Part& part, const std::vector<Cover>& covers) {
    std::vector<float> cuts;
    const float bottom = part.rings.front().height, top = part.rings.back().height;
    for (const Ring& ring : part.rings) cuts.push_back(ring.height);
    // Each end of a cover becomes a cut, so that a colour can change between two rings of the
    // body. Ends far outside, such as 9, land on the first or last ring.
    for (const Cover& cover : covers)
        for (float end : {cover.low, cover.high}) cuts.push_back(std::clamp(end, bottom, top));
    std::sort(cuts.begin(), cuts.end());
    // Cuts closer than 0.004 would make slivers, so only the lower one stays.
    cuts.erase(std::unique(cuts.begin(), cuts.end(), [](float a, float b) { return b - a < 0.004f; }),
               cuts.end());
    // Blends the two rings around a height and adds the thickness. Radii stop at 0, since a tip of
    // 0.01 less 0.05 would otherwise turn inside out.
    auto ringAt = [&](float height, float more) {
        size_t i = 1;
        while (i + 1 < part.rings.size() && part.rings[i].height < height) ++i;
        const Ring &low = part.rings[i - 1], &high = part.rings[i];
        const float t = std::clamp((height - low.height) / (high.height - low.height), 0.f, 1.f);
        return Ring{height, std::max(glm::mix(low.width, high.width, t) + more, 0.f),
                    std::max(glm::mix(low.depth, high.depth, t) + more, 0.f)};
    };
    // Tests the middle of a stretch, because its ends may be shared by two covers. A later cover
    // wins over an earlier one, and null means that nothing is there.
    auto over = [&](size_t stretch) {
        const Cover* last = nullptr;
        const float middle = (cuts[stretch] + cuts[stretch + 1]) / 2;
        for (const Cover& cover : covers)
            if (cover.low <= middle && middle <= cover.high) last = &cover;
        return last;
    };
    // Each round builds one surface, over all the stretches in a row that have the same cover on
    // top. What lies beneath another cover is not built, so skin can't poke through a sleeve.
    for (size_t i = 0; i + 1 < cuts.size();) {
        const Cover* cover = over(i);
        if (!cover) {
            ++i;
            continue;
        }
        std::vector<Ring> rings{ringAt(cuts[i], -0.05f),
                                ringAt(cuts[i], cover->thick)};  // the rim, from inside
        // Moves on at least one stretch, which is what ends the outer loop. Afterwards i is the
        // upper end of this surface and the lower end of the next.
        do rings.push_back(ringAt(cuts[++i], cover->thick));
        while (i + 1 < cuts.size() && over(i) == cover);
        rings.push_back(ringAt(cuts[i], -0.05f));
        const int sides = Sides(part.sides);
        Mesh mesh = Sheet(int(rings.size()), sides, false, [&](int row, int side) {
            const Ring& ring = rings[size_t(row)];
            const vec2 way = Around(side, sides);
            return vec3(way.x * ring.width - part.aside, ring.height, way.y * ring.depth);
        });
        // Bonds come from the height alone, so skin and cloth at the same height bend together.
        for (const vec3& vertex : mesh.vertices) mesh.bonds.push_back(part.bond(vertex.y));
        if (part.aside > 0)
            SewPair(mesh, cover->dye);
        else
            Sew(std::move(mesh), cover->dye);
    }
}

// Flat below, longer to the front, with a collar around the ankle.
void Garment::Shoe(float low, float high, float size, const Dye& dye) {
    // The lower rows form a dome over the foot, and the two extra ones are the collar and its
    // inner edge, 0.05 deeper. Low shoes need fewer rows.
    const int sides = Sides(10), rows = high < 0.25f ? 3 : 5;
    Mesh mesh = Sheet(rows + 2, sides, false, [&](int row, int side) {
        const vec2 way = Around(side, sides);
        if (row >= rows) {
            const float collar = (row == rows ? 0.43f : 0.34f) * size;
            return vec3(way.x * collar - 0.44f, high - (row == rows ? 0 : 0.05f), way.y * collar);
        }
        const float angle = glm::half_pi<float>() * float(row) / float(rows + 1),
                    wide = std::pow(std::cos(angle), 0.5f);
        // The front reaches 0.8 at the sole and draws back towards 0.43 higher up, while the heel
        // stays at 0.45. The two cases meet without a step, because way.y is 0 at the sides.
        const float ahead = way.y > 0 ? std::max(0.8f * wide, 0.43f) : 0.45f;
        return vec3(way.x * 0.43f * size - 0.44f, low + (high - low) * 0.9f * std::sin(angle),
                    way.y * ahead * size);
    });
    mesh.bonds.assign(mesh.vertices.size(), Held(Joint::KneeL));
    SewPair(mesh, dye);
}

// Hangs from the waist and follows the legs.
void Garment::Skirt(float length, float flare, const Dye& dye) {
    // The length must not be 0, as the weights below divide by it.
    constexpr float kWaist = 2.48f;
    const int sides = Sides(14);
    Mesh mesh = Sheet(5, sides, false, [&](int row, int side) {
        const float down = 1 - float(row) / 4;
        const vec2 way = Around(side, sides) * (vec2(0.92f, 0.78f) + flare * std::sqrt(down));
        return vec3(way.x, kWaist - length * down, way.y);
    });
    for (const vec3& vertex : mesh.vertices) {
        // A leg takes at most 0.55 of a vertex, at the hem and 0.45 or more from the middle.
        // Towards x = 0 its share falls to nothing, so the cloth between the legs stays with the
        // hips instead of being torn to both sides.
        const float down = (kWaist - vertex.y) / length, aside = std::min(std::abs(vertex.x) / 0.45f, 1.f);
        mesh.bonds.push_back(
            Between(Joint::Hips, vertex.x < 0 ? Joint::LegL : Joint::LegR, down * 0.55f * aside));
    }
    Sew(std::move(mesh), dye);
}

// Hangs from the shoulders over the back, and flies.
void Garment::Cloak(float length, float flare, const Dye& dye) {
    constexpr uint32_t kSides = 10, kRows = 6;
    // Two layers, the inner one 0.05 closer to the body and with its triangles turned round, so
    // that the cloak has a face on either side.
    for (bool inside : {false, true}) {
        Mesh mesh;
        for (uint32_t row = 0; row < kRows; ++row)
            for (uint32_t side = 0; side < kSides; ++side) {
                // The arc runs from 95 to 265 degrees with 0 at the front, so it covers the back
                // and stays open. That is why Sheet, which closes its rows, isn't used here.
                const float down = 1 - float(row) / (kRows - 1),
                            angle = glm::radians(95 + 170 * float(side) / (kSides - 1));
                const float out = (row == kRows - 1 ? 0.56f : 0.98f + flare * down) - (inside ? 0.05f : 0);
                mesh.vertices.emplace_back(std::sin(angle) * out, 4.34f - length * down,
                                           std::cos(angle) * out * 0.86f);
            }
        for (uint32_t row = 1; row < kRows; ++row)
            for (uint32_t side = 1; side < kSides; ++side) {
                const uint32_t a = (row - 1) * kSides + side - 1, b = row * kSides + side - 1;
                for (auto [x, y, z] : {std::array{a, a + 1, b + 1}, {a, b + 1, b}})
                    mesh.triangles.insert(mesh.triangles.end(), {x, inside ? z : y, inside ? y : z});
            }
        mesh.RecalculateNormals();
        // Wholly the chest's from 4.1 upwards and wholly the tail's from 3.2 downwards, with a
        // blend between them.
        for (const vec3& vertex : mesh.vertices)
            mesh.bonds.push_back(Between(Joint::Chest, Joint::Tail, (4.1f - vertex.y) / 0.9f));
        Sew(std::move(mesh), dye);
    }
}

// Hair as one shell from the crown to a line around the head; below the ears it hangs straight. The line
// is given in degrees from the crown, at the front, the sides and the back.
void Garment::Hair(const Json& shell, bool underHat) {
    const float front = shell.value("front", 62.f), aside = shell.value("side", 100.f),
                back = shell.value("back", 125.f);
    // Under a hat the hair lies flatter, at most 0.12 thick.
    const float volume =
        underHat ? std::min(shell.value("volume", 0.14f), 0.12f) : shell.value("volume", 0.14f);
    const float flare = shell.value("flare", 0.f), jag = shell.value("jag", 8.f),
                part = shell.value("part", 0.f);
    // An even number of sides keeps the jags alternating where the last side meets the first.
    const int sides = Sides(shell.value("sides", 18)) / 2 * 2, rows = Sides(7);
    Sew(Sheet(rows + 1, sides, true,
              [&](int row, int side) {
                  const vec2 way = Around(side, sides);
                  const float turned = Aside(way);
                  // The angle at which the hair ends goes smoothly from the front value to the
                  // side value and on to that of the back.
                  float end = turned < 0.5f ? glm::mix(front, aside, glm::smoothstep(0.16f, 0.46f, turned))
                                            : glm::mix(aside, back, glm::smoothstep(0.5f, 0.85f, turned));
                  // Shifts the line at the forehead, further down on one side and up on the other,
                  // which makes a parting.
                  if (turned < 0.3f) end += part * way.x * 30;
                  end += side % 2 ? jag : -jag;
                  // Row 0 lies inside the head and closes the rim.
                  const float down = row == 0 ? end * 0.94f : end * (1 - float(row - 1) / float(rows - 1));
                  // Up to 92 degrees the hair follows the head, and what is left turns into a
                  // straight drop. A line at 133 degrees leaves 41, so hang is about 0.72 and the
                  // lowest row drops by about 0.96.
                  const float angle = glm::radians(std::min(down, 92.f)),
                              hang = std::max(down - 92, 0.f) / 57;
                  const float out =
                      row == 0 ? -0.12f : volume * (0.75f + 0.25f * std::sin(angle)) + flare * hang;
                  const vec3 on(way.x * std::sin(angle), std::cos(angle), way.y * std::sin(angle));
                  return Body::kHead + on * (Body::kHeadSize * vec3(0.98f, 1, 0.98f) + out) -
                         vec3(0, hang * 1.34f, 0);
              }),
        "dye", Joint::Head);
}

// From ear to ear, up to the lower lip.
void Garment::Beard(const Json& beard) {
    // Row 4 is the upper edge, and row 5 repeats its height inside the head to close the rim.
    const float length = beard[0], volume = beard[1];
    const int sides = Sides(18);
    Sew(Sheet(6, sides, true,
              [&](int row, int side) {
                  const vec2 way = Around(side, sides);
                  // In front the edge stops at -0.62, just under the mouth that Face puts at
                  // -0.56, and it rises to 0.12 towards the ears.
                  const float turned = Aside(way),
                              top = glm::mix(-0.62f, 0.12f, glm::smoothstep(0.1f, 0.42f, turned));
                  const float up = glm::mix(-0.97f, top, float(std::min(row, 4)) / 4);
                  // The sheet goes all the way round, so its rear part is sunk 0.25 into the head,
                  // where it can't be seen.
                  const float out = turned > 0.6f ? -0.25f
                                    : row == 5    ? -0.06f
                                                  : volume * (row == 4 ? 0.6f : 1);
                  const float wide = std::sqrt(1 - up * up) * (up < 0 ? 1 - 0.1f * up * up : 1);
                  // Only the two lowest rows hang: row 0 by the full length and row 1 by half of
                  // it.
                  return Body::kHead + vec3(way.x * wide, up, way.y * wide) * (Body::kHeadSize + out) -
                         vec3(0, length * std::max(0.f, 1 - float(row) / 2), 0);
              }),
        "dye", Joint::Head);
}

void Garment::Spot(const Skull& skull, vec2 at, const std::vector<vec2>& outline, float above,
                   const std::string& color, Joint joint) {
    Mesh mesh;
    // A fan around the middle. Every point is put on the skull by itself, so the spot bends with
    // the face, and the modulo leads the last triangle back to the first corner.
    mesh.vertices.push_back(skull.Front(at, above));
    for (vec2 point : outline) mesh.vertices.push_back(skull.Front(at + point, above));
    for (uint32_t i = 1, count = uint32_t(outline.size()); i <= count; ++i)
        mesh.triangles.insert(mesh.triangles.end(), {0, i, i % count + 1});
    Sew(std::move(mesh.RecalculateNormals()), color, joint);
}

void Garment::Face(const Json& face) {
    const Skull skull(face);
    const int rows = Sides(11), sides = Sides(16);
    Sew(Sheet(rows, sides, false,
              [&](int row, int side) {
                  // Starts at the chin, as Sheet expects the lowest row first.
                  const float angle = glm::pi<float>() * (1 - float(row) / float(rows - 1));
                  const vec2 way = Around(side, sides) * std::sin(angle);
                  return skull.Toward({way.x, std::cos(angle), way.y});
              }),
        "skin", Joint::Head);
    for (float side : {-1.f, 1.f}) {
        Spot(skull, {side * 0.5f, 0.36f}, Arc(face.value("brow", Json{0.22, 0.06, 0.04, -0.05}), side), 0.03f,
             "dye*B9A8A0", Joint::Head);
        Spot(skull, {side * 0.8f, -0.42f}, Oval({0.2f, 0.13f}, 10), 0.015f, "skin*FFCDC0", Joint::Head);
    }
    // The mouth has a joint of its own, so it can move without the rest of the face.
    Spot(skull, {0, -0.56f}, Arc(face.value("mouth", Json{0.2, -0.11, 0.028})), 0.025f,
         face.value("lips", "8A3B3A"), Joint::Mouth);
}

void Garment::Eyes(const Json& face) {
    const Skull skull(face);
    const vec3 eye = ReadVector(face, "eye", {0.5f, -0.1f, 1});  // place and size
    for (float side : {-1.f, 1.f}) {
        const vec2 at(side * eye.x, eye.y);
        // Each layer stands a little further out than the one before and so covers it. Only the
        // second takes the colour of the material. The offset isn't mirrored, so the white glint
        // sits on the same side in both eyes.
        auto layer = [&](vec2 by, vec2 size, float above, const char* color) {
            Spot(skull, at + by, Oval(size * eye.z, Sides(12)), above, color, Joint::Eyes);
        };
        layer({0, 0}, {0.2f, 0.27f}, 0.02f, "2A2026");
        layer({0, -0.05f}, {0.15f, 0.19f}, 0.035f, "dye");
        layer({0, 0}, {0.095f, 0.14f}, 0.05f, "2A2026");
        layer({0.065f, 0.11f}, {0.062f, 0.07f}, 0.065f, "FFFFFF");
        if (face.value("lashes", false))
            Spot(skull, at + vec2(side * 0.04f, 0.2f * eye.z), Arc(Json{0.2, 0.09, 0.024, 0.02}, side), 0.06f,
                 "2A2026", Joint::Eyes);
    }
}

void Garment::Add(const Json& piece) {
    // A missing or unknown joint name means the head.
    const Joint joint = ParseEnum<Joint>(piece.value("on", "Head")).value_or(Joint::Head);
    const int sides = Sides(piece.value("sides", 10));
    Mesh shape;
    // The first of these keys that is present decides the shape. With none of them the mesh stays
    // empty.
    if (piece.contains("ball")) {
        const vec3 size = ReadVector(piece, "ball");
        const int rows = sides / 2 + 1;
        shape = Sheet(rows + 1, sides, piece.value("flat", false), [&](int row, int side) {
            const float up = -std::cos(glm::pi<float>() * float(row) / float(rows));
            // Every other row is turned by half a side, which staggers the corners. Rounding could
            // push the value under the root just below 0, hence the limit.
            const vec2 way = Around(side, sides, row % 2 ? 0.5f : 0) * std::sqrt(std::max(0.f, 1 - up * up));
            return vec3(way.x, up, way.y) * size;
        });
    } else if (piece.contains("box")) {
        shape = Shapes::Box(ReadVector(piece, "box"));
    } else if (piece.contains("turned")) {
        std::vector<vec2> profile;
        for (const Json& point : piece["turned"])
            profile.emplace_back(point[0].get<float>(), point[1].get<float>());
        shape = Shapes::Turned(profile, sides, piece.value("round", true));
    } else if (piece.contains("ring")) {
        const float radius = piece["ring"][0], thick = piece["ring"][1];
        shape = Sheet(6, sides, false, [&](int row, int side) {
            // Row 5 comes back to the angle of row 0, so six rows close a tube with five sides.
            const float angle = glm::two_pi<float>() * float(row) / 5;
            const vec2 way = Around(side, sides) * (radius - std::cos(angle) * thick);
            return vec3(way.x, -std::sin(angle) * thick * 1.2f, way.y);
        });
    }
    // A single number leans the piece about x only, whereas ReadVector would spread it over all
    // three axes.
    const bool onlyForward = piece.contains("lean") && piece["lean"].is_number();
    const vec3 lean = onlyForward ? vec3(piece["lean"].get<float>(), 0, 0) : ReadVector(piece, "lean");
    glm::mat4 place = glm::mat4_cast(FromEuler(lean));
    place[3] = glm::vec4(ReadVector(piece, "at") + (joint == Joint::Head ? Body::kHead : vec3(0)), 1);
    Mesh placed;
    placed.Add(shape, place);
    // The whole piece is rigid and moves with one joint.
    placed.bonds.assign(placed.vertices.size(), Held(joint));
    const Dye dye(piece.value("color", "dye"));
    if (piece.value("both", false))
        SewPair(placed, dye);
    else
        Sew(std::move(placed), dye);
}

void Garment::Wear(const Json& lines, Half half) {
    std::map<std::string, std::vector<Cover>> covers;
    // The skin goes in first, so every line from the content lies over it. The upper half begins
    // at 2.35 and the lower one ends at 2.55, and this overlap leaves no gap at the waist.
    if (half == Half::Upper) covers = {{"Torso", {{2.35f, 9, 0, "skin"}}}, {"Arm", {{0, 9, 0, "skin"}}}};
    if (half == Half::Lower) covers = {{"Torso", {{0, 2.55f, 0, "skin"}}}, {"Leg", {{0, 9, 0, "skin"}}}};
    for (const Json& line : lines) {
        const std::string where = line[0];
        const float from = line[1], to = line[2], more = line.size() > 4 ? line[4].get<float>() : 0.04f;
        const Dye dye(line[3].get<std::string>());
        // For skirts and cloaks the second number is a length and the last one the flare. These
        // names aren't in Parts, so they go no further than the lookup below.
        if (where == "Skirt") Skirt(to, more, dye);
        if (where == "Cloak") Cloak(to, more, dye);
        if (where == "Foot") Shoe(from, to, 1 + more, dye);
        auto part = Parts().find(where);
        if (part == Parts().end()) continue;
        const auto [start, end] = std::pair(part->second.start, part->second.end);
        // A line that starts at 0 is stretched past the end of the part, to cover its tip as well.
        // A sleeve from 0 to 0.5 on the arm runs from 4.22 halfway to 2.5, so it covers 3.36 to 9,
        // and Dress cuts that to 4.2.
        const float a = from <= 0 ? (start > end ? 9 : 0) : glm::mix(start, end, from),
                    b = glm::mix(start, end, to);
        covers[where].push_back({std::min(a, b), std::max(a, b), more, dye});
    }
    for (auto& [where, list] : covers) Dress(Parts().at(where), list);
}

void Garment::Sew(Mesh mesh, const Dye& dye, std::optional<Joint> joint) {
    mesh.Paint(dye.color);
    // Fixed colours get 0 here, so the material doesn't tint them.
    mesh.uv.assign(mesh.vertices.size(), vec2(dye.dyed || dye.skin, 0));
    // Without a joint the mesh has to bring one bond for each vertex.
    if (joint) mesh.bonds.assign(mesh.vertices.size(), Held(*joint));
    (dye.skin ? _skin : _cloth).Add(mesh);
}

void Garment::SewPair(const Mesh& mesh, const Dye& dye) {
    Sew(mesh, dye);
    Mesh other;
    // Mirrors at x = 0. The bonds must be set before this call, since the copies are what gets
    // moved to the joints of the other side.
    other.Add(mesh, glm::mat4(glm::mat3(-1, 0, 0, 0, 1, 0, 0, 0, 1)));
    for (Mesh::Bond& bond : other.bonds) bond = {OtherSide(bond.first), OtherSide(bond.second), bond.share};
    Sew(std::move(other), dye);
}

std::shared_ptr<Mesh> Garment::Finish() {
    auto all = std::make_shared<Mesh>(std::move(_cloth));
    // The start of the skin has to be noted before it is added, while the count still covers the
    // cloth alone. Without skin there is no second range.
    if (!_skin.triangles.empty()) all->rangeStarts = {uint32_t(all->triangles.size())}, all->Add(_skin);
    return all;
}

// At least five, so that coarse meshes stay round: at a detail of 0.5, 12 sides become 6, but 8
// also become 5 and not 4.
int Garment::Sides(int count) const { return std::max(int(std::lround(float(count) * _detail)), 5); }

}  // namespace Orvex
