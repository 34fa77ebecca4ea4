#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "protocol/Forward.h"

// Places on the board of a settlement, in whole numbers whose sum is 0. A face is a tile, a vertex a corner
// of tiles where buildings stand; every vertex is the left or the right corner of exactly one face. Seen from
// above, x of the world runs east and z north.
namespace Orvex {

using Coordinates::HexFaceIndexProto;
using Coordinates::HexVertIndexProto;
using Faction::FactionColor;

struct HexFaceIndex {
    constexpr HexFaceIndex() = default;
    constexpr HexFaceIndex(int x, int y, int z) : X(x), Y(y), Z(z) {}
    constexpr HexFaceIndex(int x, int z) : X(x), Y(-x - z), Z(z) {}
    HexFaceIndex(const HexFaceIndexProto& face);

    constexpr HexFaceIndex operator+(const HexFaceIndex& by) const { return {X + by.X, Y + by.Y, Z + by.Z}; }
    constexpr HexFaceIndex operator*(int k) const { return {X * k, Y * k, Z * k}; }
    constexpr bool operator==(const HexFaceIndex&) const = default;

    int X = 0, Y = 0, Z = 0;
};

enum class HexVertSide : uint8_t { L, R };

struct HexVertIndex {
    constexpr HexVertIndex() = default;
    constexpr HexVertIndex(int x, int y, int z, HexVertSide side) : X(x), Y(y), Z(z), Side(side) {}
    constexpr HexVertIndex(const HexFaceIndex& face, HexVertSide side)
        : HexVertIndex(face.X, face.Y, face.Z, side) {}
    HexVertIndex(const HexVertIndexProto& vertex);

    constexpr bool operator==(const HexVertIndex&) const = default;

    int X = 0, Y = 0, Z = 0;
    HexVertSide Side = HexVertSide::L;
};

// The north, north-east or north-west border of a face.
enum class HexEdgeSide : uint8_t { N, E, W };

struct HexEdgeIndex {
    constexpr bool operator==(const HexEdgeIndex&) const = default;

    int X = 0, Y = 0, Z = 0;
    HexEdgeSide Side = HexEdgeSide::N;
};

// Whichever the player has selected.
using HexCoord = std::variant<HexFaceIndex, HexVertIndex>;

// From the south-east to the left round; corners from the west to the right round; borders from the north to
// the right round.
std::array<HexFaceIndex, 6> Neighbors(const HexFaceIndex& face);
std::array<HexVertIndex, 6> Corners(const HexFaceIndex& face);
std::array<HexEdgeIndex, 6> Borders(const HexFaceIndex& face);

constexpr HexFaceIndex StripToFace(const HexVertIndex& vertex) { return {vertex.X, vertex.Y, vertex.Z}; }
std::array<HexFaceIndex, 3> Touches(const HexVertIndex& vertex);
std::array<HexEdgeIndex, 3> Protrudes(const HexVertIndex& vertex);
std::array<HexVertIndex, 3> Adjacent(const HexVertIndex& vertex);

std::array<HexFaceIndex, 2> Joins(const HexEdgeIndex& edge);
std::array<HexVertIndex, 2> Endpoints(const HexEdgeIndex& edge);

// On the board, whose middle is the origin.
glm::vec3 ToWorldPosition(const HexFaceIndex& face);
glm::vec3 ToWorldPosition(const HexVertIndex& vertex);
glm::vec3 ToWorldPosition(const HexCoord& place);

HexFaceIndexProto ToProto(const HexFaceIndex& face);
HexVertIndexProto ToProto(const HexVertIndex& vertex);

// The keys of the server's records: "[0,-1,1]", "[2,-1,-1,R]", "[0,0,0,N]".
std::string ToText(const HexFaceIndex& face);
std::string ToText(const HexVertIndex& vertex);
std::string ToText(const HexEdgeIndex& edge);
// What stands on a vertex goes by "{place}_RIGHT,2,-1,-1".
std::string BuildingGuid(const std::string& poiId, const HexVertIndex& vertex);
// Reads them, with or without brackets, also "LEFT,2,-1,-1"; an edge has its side as a number. Nothing when
// the text is no such place.
template <class Index>
std::optional<Index> ParseHex(std::string_view text);

namespace HexGrid {
inline constexpr int MapSize = 7;
inline constexpr float kRadius = 10;  // of a tile
// From the north-east to the right round.
inline constexpr HexFaceIndex Directions[6] = {{1, 0, -1}, {1, -1, 0}, {0, -1, 1},
                                               {-1, 0, 1}, {-1, 1, 0}, {0, 1, -1}};

// Whose sector it lies in: red in the north, yellow in the south-east, blue in the south-west. The middle and
// what lies beyond the board belong to nobody. A vertex at a border lies in the sector of the face that names
// it; whose plot it is, only its record tells.
FactionColor CubeIndexToFaction(const HexFaceIndex& face);
FactionColor CubeIndexToFaction(const HexVertIndex& vertex);
}  // namespace HexGrid

namespace OrvexMath {
int CubeDistance(const HexFaceIndex& a, const HexFaceIndex& b);
// To the right round, beginning in the north-west; empty for a radius below 1.
std::vector<HexFaceIndex> CubeRing(const HexFaceIndex& center, int radius);
// The rings from 1 to the radius.
std::vector<HexFaceIndex> CubeSpiralReorder(const HexFaceIndex& center, int radius);
std::vector<HexFaceIndex> TilesInRange(const HexFaceIndex& center, int range);
// Those of them that a table of tiles has.
template <class Table>
Table TilesInRange(const Table& tiles, const HexFaceIndex& center, int range) {
    Table found;
    for (const HexFaceIndex& face : TilesInRange(center, range))
        if (const auto tile = tiles.find(face); tile != tiles.end()) found.try_emplace(face, tile->second);
    return found;
}
inline bool IsInRange(const HexFaceIndex& tile, const HexFaceIndex& center, int range) {
    return CubeDistance(tile, center) <= range;
}

// On the way from one to the other; it need not be the middle of a face.
glm::vec3 CubeLerp(const HexFaceIndex& a, const HexFaceIndex& b, float t);
std::vector<HexFaceIndex> CubeLine(const HexFaceIndex& a, const HexFaceIndex& b);
HexFaceIndex CubeRounded(const glm::vec3& cube);
// The face under a point of the board.
HexFaceIndex WorldPositionToCubeIndex(const glm::vec3& point);

constexpr HexFaceIndex AxialToCube(int q, int r) { return {q, r, -q - r}; }
constexpr glm::ivec2 CubeIndexToAxial(const HexFaceIndex& face) { return {face.X, face.Y}; }

// In the order of HexGrid::Directions, which count on after the sixth.
std::array<HexFaceIndex, 6> Neighbors(const HexFaceIndex& center);
constexpr HexFaceIndex NeighborInDirection(const HexFaceIndex& tile, unsigned direction) {
    return tile + HexGrid::Directions[direction % 6];
}

// Corner 0 is the north-east one; they follow to the right round.
glm::vec3 HexCornerOffset(const HexFaceIndex& face, int corner);
// Corner 0 is the east one; they follow to the left round.
glm::vec3 Corner(const glm::vec3& origin, float radius, int corner);
}  // namespace OrvexMath

}  // namespace Orvex

template <>
struct std::hash<Orvex::HexFaceIndex> {
    size_t operator()(const Orvex::HexFaceIndex& face) const {
        return (size_t(uint32_t(face.X)) * 397 ^ size_t(uint32_t(face.Y))) * 397 ^ size_t(uint32_t(face.Z));
    }
};
template <>
struct std::hash<Orvex::HexVertIndex> {
    size_t operator()(const Orvex::HexVertIndex& vertex) const {
        return std::hash<Orvex::HexFaceIndex>()(StripToFace(vertex)) * 397 ^ size_t(vertex.Side);
    }
};
