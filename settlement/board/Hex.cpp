/*
 * Does the geometry of the hexagonal board. Tiles have three coordinates that add up to 0; corners
 * and edges are stored with one tile and a side, so that each has exactly one name although
 * several tiles share it. The first part leads from tiles, corners and edges to what lies next to
 * them, the middle turns them into world positions, messages and text and reads text back, and the
 * last part measures distances, walks rings and lines and finds the tile under a point.
 */
#include "settlement/board/Hex.h"

#include <charconv>

#include "protocol/gamemaster/HexCoordinates.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

using enum HexVertSide;
using enum HexEdgeSide;

HexFaceIndex::HexFaceIndex(const HexFaceIndexProto& face) : HexFaceIndex(face.x(), face.y(), face.z()) {}
HexVertIndex::HexVertIndex(const HexVertIndexProto& vertex)
    : HexVertIndex(vertex.x(), vertex.y(), vertex.z(), vertex.side() ? R : L) {}

// Starts at Directions[1] and counts down, so the index here is not the index of the direction.
std::array<HexFaceIndex, 6> Neighbors(const HexFaceIndex& f) {
    const auto& way = HexGrid::Directions;
    return {f + way[1], f + way[0], f + way[5], f + way[4], f + way[3], f + way[2]};
}
// A tile owns only its L and R corners; the other four are the L or R of a neighbour. They go
// round the tile from the left one, so entries next to each other share an edge.
std::array<HexVertIndex, 6> Corners(const HexFaceIndex& f) {
    const auto& way = HexGrid::Directions;
    return {{{f, L}, {f + way[4], R}, {f + way[0], L}, {f, R}, {f + way[1], L}, {f + way[3], R}}};
}
// N, E and W are the tile's own; the opposite three belong to the neighbours on those sides. This
// keeps an edge from having two names.
std::array<HexEdgeIndex, 6> Borders(const HexFaceIndex& f) {
    const auto [x, y, z] = f;
    return {{{x, y, z, N},
             {x, y, z, E},
             {x + 1, y - 1, z, W},
             {x, y - 1, z + 1, N},
             {x - 1, y, z + 1, E},
             {x, y, z, W}}};
}

std::array<HexFaceIndex, 3> Touches(const HexVertIndex& vertex) {
    const HexFaceIndex f = StripToFace(vertex);
    const auto& way = HexGrid::Directions;
    if (vertex.Side == L) return {f, f + way[3], f + way[4]};
    return {f, f + way[0], f + way[1]};
}
// Each edge separates two of the three tiles that Touches returns for the same corner.
std::array<HexEdgeIndex, 3> Protrudes(const HexVertIndex& vertex) {
    const auto [x, y, z, side] = vertex;
    if (side == L) return {{{x, y, z, W}, {x - 1, y, z + 1, E}, {x - 1, y, z + 1, N}}};
    return {{{x + 1, y - 1, z, W}, {x, y, z, E}, {x + 1, y - 1, z, N}}};
}
// An edge always leads from a left corner to a right one, so all three have the other side.
std::array<HexVertIndex, 3> Adjacent(const HexVertIndex& vertex) {
    const auto [x, y, z, side] = vertex;
    if (side == L) return {{{x - 1, y, z + 1, R}, {x - 2, y + 1, z + 1, R}, {x - 1, y + 1, z, R}}};
    return {{{x + 1, y, z - 1, L}, {x + 1, y - 1, z, L}, {x + 2, y - 1, z - 1, L}}};
}

// The tile that owns the edge comes first, then the one across it.
std::array<HexFaceIndex, 2> Joins(const HexEdgeIndex& edge) {
    const HexFaceIndex f(edge.X, edge.Y, edge.Z);
    return {f, f + HexGrid::Directions[edge.Side == N ? 5 : edge.Side == E ? 0 : 4]};
}
std::array<HexVertIndex, 2> Endpoints(const HexEdgeIndex& edge) {
    const auto [x, y, z, side] = edge;
    const HexVertIndex west(x - 1, y + 1, z, R), east(x + 1, y, z - 1, L);
    if (side == N) return {west, east};
    if (side == E) return {HexVertIndex(x, y, z, R), east};
    return {west, HexVertIndex(x, y, z, L)};
}

glm::vec3 ToWorldPosition(const HexFaceIndex& face) {
    const auto x = float(face.X), y = float(face.Y);
    return {x * 1.5f * HexGrid::kRadius, 0, (x * 0.8660254f + y * 1.7320508f) * HexGrid::kRadius};
}
glm::vec3 ToWorldPosition(const HexVertIndex& vertex) {
    return ToWorldPosition(StripToFace(vertex)) +
           glm::vec3(vertex.Side == L ? -HexGrid::kRadius : HexGrid::kRadius, 0, 0);
}
glm::vec3 ToWorldPosition(const HexCoord& place) {
    return std::visit([](const auto& index) { return ToWorldPosition(index); }, place);
}

template <class Proto>
static Proto Written(const auto& index) {
    // Writes only the three coordinates; a corner's side has to be set afterwards.
    Proto proto;
    proto.set_x(index.X);
    proto.set_y(index.Y);
    proto.set_z(index.Z);
    return proto;
}
HexFaceIndexProto ToProto(const HexFaceIndex& face) { return Written<HexFaceIndexProto>(face); }
HexVertIndexProto ToProto(const HexVertIndex& vertex) {
    auto proto = Written<HexVertIndexProto>(vertex);
    proto.set_side(vertex.Side == L ? HexVertIndexProto::LEFT : HexVertIndexProto::RIGHT);
    return proto;
}

static std::string Text(const auto& index, const char* side) {
    return "[" + std::to_string(index.X) + "," + std::to_string(index.Y) + "," + std::to_string(index.Z) +
           side + "]";
}
std::string ToText(const HexFaceIndex& face) { return Text(face, ""); }
std::string ToText(const HexVertIndex& vertex) { return Text(vertex, vertex.Side == L ? ",L" : ",R"); }
std::string ToText(const HexEdgeIndex& edge) {
    // Indexed by the value of HexEdgeSide, so the order has to match the enum.
    constexpr const char* kSides[] = {",N", ",E", ",W"};
    return Text(edge, kSides[int(edge.Side)]);
}
// The side stands before the coordinates: a left corner at (1, -2, 1) gives the id followed by
// "_LEFT,1,-2,1". Records are found by this exact text.
std::string BuildingGuid(const std::string& poiId, const HexVertIndex& vertex) {
    return poiId + (vertex.Side == L ? "_LEFT," : "_RIGHT,") + std::to_string(vertex.X) + "," +
           std::to_string(vertex.Y) + "," + std::to_string(vertex.Z);
}

namespace {

struct Words {
    // Drops brackets and apostrophes, then cuts at the commas. Even an empty text yields one empty
    // word, so words[0] can be read without a check.
    explicit Words(std::string_view text) {
        std::string bare(text);
        std::erase_if(bare, [](char c) { return c == '[' || c == ']' || c == '\''; });
        for (std::string_view rest = bare;;) {
            const size_t comma = rest.find(',');
            words.emplace_back(Trimmed(rest.substr(0, comma)));
            if (comma == rest.npos) break;
            rest.remove_prefix(comma + 1);
        }
    }
    static std::string_view Trimmed(std::string_view word) {
        const size_t from = word.find_first_not_of(" \t\r\n");
        return from == word.npos ? "" : word.substr(from, word.find_last_not_of(" \t\r\n") + 1 - from);
    }
    std::optional<int> Number(size_t i) const {
        if (i >= words.size()) return std::nullopt;
        std::string_view word = words[i];
        // from_chars takes a minus but no plus, so a plus is removed first. The number must fill
        // the whole word: "3x" and an empty word give nothing.
        if (word.starts_with('+')) word.remove_prefix(1);
        int value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
        return value;
    }
    std::optional<HexFaceIndex> Face(size_t from = 0) const {
        const auto x = Number(from), y = Number(from + 1), z = Number(from + 2);
        if (!x || !y || !z) return std::nullopt;
        return HexFaceIndex(*x, *y, *z);
    }

    std::vector<std::string> words;
};

}  // namespace

template <>
std::optional<HexFaceIndex> ParseHex(std::string_view text) {
    return Words(text).Face();
}
template <>
std::optional<HexVertIndex> ParseHex(std::string_view text) {
    const Words words(text);
    // Two forms are understood: "LEFT,1,-2,1", where the coordinates start at word 1, and
    // "[1,-2,1,L]", where the side comes last and may also be 0 or 1.
    const bool isNamed = words.words[0] == "LEFT" || words.words[0] == "RIGHT";
    const auto face = words.Face(isNamed);
    if (!face) return std::nullopt;
    if (isNamed) return HexVertIndex(*face, words.words[0] == "LEFT" ? L : R);
    const std::string side = words.words.size() > 3 ? words.words[3] : "";
    if (side == "L" || side == "0") return HexVertIndex(*face, L);
    if (side == "R" || side == "1") return HexVertIndex(*face, R);
    return std::nullopt;
}
template <>
std::optional<HexEdgeIndex> ParseHex(std::string_view text) {
    const Words words(text);
    const auto face = words.Face();
    const auto side = words.Number(3);
    if (!face || !side || *side < 0 || *side > 2) return std::nullopt;
    return HexEdgeIndex{face->X, face->Y, face->Z, HexEdgeSide(*side)};
}

FactionColor HexGrid::CubeIndexToFaction(const HexFaceIndex& face) {
    // Each has what lies within that many steps of a point beyond the edge of the board.
    constexpr struct {
        FactionColor faction;
        HexFaceIndex middle;
    } kSectors[] = {{Faction::RED, {-1, MapSize + 1, -MapSize}},
                    {Faction::YELLOW, {MapSize + 1, -MapSize, -1}},
                    {Faction::BLUE, {-MapSize, -1, MapSize + 1}}};
    // The sectors don't overlap: their middles are 2 * MapSize + 1 steps apart, so the order of
    // the table doesn't matter. The board's middle is MapSize + 1 steps from each and belongs to
    // none.
    for (const auto& [faction, middle] : kSectors)
        if (OrvexMath::IsInRange(face, middle, MapSize)) return faction;
    return Faction::UNSET_FACTION;
}
FactionColor HexGrid::CubeIndexToFaction(const HexVertIndex& vertex) {
    return CubeIndexToFaction(StripToFace(vertex));
}

namespace OrvexMath {

// A step changes two coordinates by one each, hence the half: from the middle to (2, -1, -1) the
// sum is 4 and the distance 2.
int CubeDistance(const HexFaceIndex& a, const HexFaceIndex& b) {
    return (std::abs(a.X - b.X) + std::abs(a.Y - b.Y) + std::abs(a.Z - b.Z)) / 2;
}

std::vector<HexFaceIndex> CubeRing(const HexFaceIndex& center, int radius) {
    std::vector<HexFaceIndex> ring;
    // The walk goes along Directions from 0 to 5, radius steps each, and closes only if it starts
    // at this corner. Radius 2 gives 12 tiles; radius 0 gives none, not even the centre.
    HexFaceIndex at = center + HexGrid::Directions[4] * radius;
    for (const HexFaceIndex& way : HexGrid::Directions)
        for (int i = 0; i < radius; ++i) {
            ring.push_back(at);
            at = at + way;
        }
    return ring;
}
// Ring after ring from the inside out, without the centre: 18 tiles for radius 2.
std::vector<HexFaceIndex> CubeSpiralReorder(const HexFaceIndex& center, int radius) {
    std::vector<HexFaceIndex> faces;
    for (int i = 1; i <= radius; ++i) {
        const auto ring = CubeRing(center, i);
        faces.insert(faces.end(), ring.begin(), ring.end());
    }
    return faces;
}
std::vector<HexFaceIndex> TilesInRange(const HexFaceIndex& center, int range) {
    std::vector<HexFaceIndex> faces;
    for (int x = -range; x <= range; ++x)
        for (int y = std::max(-range, -x - range); y <= std::min(range, range - x); ++y)
            faces.push_back(center + AxialToCube(x, y));
    return faces;
}

glm::vec3 CubeLerp(const HexFaceIndex& a, const HexFaceIndex& b, float t) {
    return glm::mix(glm::vec3(a.X, a.Y, a.Z), glm::vec3(b.X, b.Y, b.Z), std::clamp(t, 0.f, 1.f));
}
std::vector<HexFaceIndex> CubeLine(const HexFaceIndex& a, const HexFaceIndex& b) {
    // Both ends are in the line, so it has one tile more than steps. If they are the same tile,
    // the max below avoids dividing by 0.
    const int steps = CubeDistance(a, b);
    std::vector<HexFaceIndex> line;
    for (int i = 0; i <= steps; ++i)
        line.push_back(CubeRounded(CubeLerp(a, b, float(i) / float(std::max(steps, 1)))));
    return line;
}
HexFaceIndex CubeRounded(const glm::vec3& cube) {
    // Rounded one by one, the coordinates may no longer add up to 0, so the one that moved
    // furthest is worked out from the others: (0.45, 0.3, -0.75) rounds to (0, 0, -1) and becomes
    // (1, 0, -1).
    const glm::vec3 whole = glm::roundEven(cube), off = glm::abs(whole - cube);
    int x = int(whole.x), y = int(whole.y), z = int(whole.z);
    if (off.x > off.y && off.x > off.z)
        x = -y - z;
    else if (off.y > off.z)
        y = -x - z;
    else
        z = -x - y;
    return {x, y, z};
}
HexFaceIndex WorldPositionToCubeIndex(const glm::vec3& point) {
    // The inverse of ToWorldPosition for tiles; the point's height is ignored.
    const float q = point.x * 0.6666667f / HexGrid::kRadius;
    const float r = (point.z * 0.57735026f + point.x * -0.33333334f) / HexGrid::kRadius;
    return CubeRounded({q, r, -q - r});
}

std::array<HexFaceIndex, 6> Neighbors(const HexFaceIndex& center) {
    std::array<HexFaceIndex, 6> faces;
    for (unsigned i = 0; i < 6; ++i) faces[i] = NeighborInDirection(center, i);
    return faces;
}

// Gives a position in the world, not an offset from the tile. Corner 0 is at 60 degrees, corner 1
// at 0 and corner 2 at -60, against the direction in which Corner counts.
glm::vec3 HexCornerOffset(const HexFaceIndex& face, int corner) {
    return Corner(ToWorldPosition(face), HexGrid::kRadius, 1 - corner);
}
glm::vec3 Corner(const glm::vec3& origin, float radius, int corner) {
    const float angle = glm::radians(60.f * float(corner));
    return {origin.x + std::cos(angle) * radius, 0, origin.z + std::sin(angle) * radius};
}

}  // namespace OrvexMath

}  // namespace Orvex
