/*
 * Checks the hex geometry of the board: rings, lines, rounding, sectors, and the texts and protos
 * that stand for tiles, corners and edges. The relations between them are compared with distances
 * between world positions, so that index arithmetic and placement can't drift apart. Tiles are 10
 * from the middle to a corner, which is where the distances come from.
 */
#include "settlement/board/Hex.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "protocol/gamemaster/HexCoordinates.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {
namespace {

using namespace OrvexMath;
using testing::ElementsAre;
using testing::IsEmpty;
using Face = HexFaceIndex;
using Vertex = HexVertIndex;
using enum HexVertSide;
constexpr Face kMiddle;

// The order matters as much as the members: ElementsAre fails if a ring begins elsewhere or turns
// the other way.
TEST(Hex, RingsRunToTheRightRoundFromTheNorthWest) {
    EXPECT_THAT(CubeRing(kMiddle, 1), ElementsAre(Face(-1, 1, 0), Face(0, 1, -1), Face(1, 0, -1),
                                                  Face(1, -1, 0), Face(0, -1, 1), Face(-1, 0, 1)));
    // A ring of radius n has 6n tiles.
    EXPECT_EQ(CubeRing(kMiddle, 2).size(), 12);
    EXPECT_EQ(CubeRing(kMiddle, 2).front(), Face(-2, 2, 0));
    EXPECT_THAT(CubeRing(kMiddle, 0), IsEmpty());
    EXPECT_THAT(CubeSpiralReorder(kMiddle, 0), IsEmpty());
    // Rings 1 to 7 together have 6 * 28 = 168 tiles; the centre is not among them.
    EXPECT_EQ(CubeSpiralReorder({2, -1, -1}, 7).size(), 168);
    // Unlike the rings, this includes the middle, and it runs by rising first coordinate, then by
    // the second.
    EXPECT_THAT(TilesInRange(kMiddle, 1), ElementsAre(Face(-1, 0, 1), Face(-1, 1, 0), Face(0, -1, 1), kMiddle,
                                                      Face(0, 1, -1), Face(1, -1, 0), Face(1, 0, -1)));
    EXPECT_THAT(TilesInRange(kMiddle, -1), IsEmpty());
}

TEST(Hex, RelationsAgreeWithPlacesInTheWorld) {
    const auto near = [](const glm::vec3& a, const glm::vec3& b, float distance) {
        return std::abs(glm::distance(a, b) - distance) < 1e-3f;
    };
    for (const Face& face : TilesInRange(kMiddle, 3)) {
        const glm::vec3 at = ToWorldPosition(face);
        // The shift is about 7.07 long, less than the 8.66 from a middle to the nearest border, so
        // the point must still belong to the same tile.
        EXPECT_EQ(WorldPositionToCubeIndex(at + glm::vec3(3, 5, -4)), face);
        for (const Face& neighbor : Orvex::Neighbors(face)) {
            // Middles of neighbours are 10 * sqrt(3) apart, twice the distance to their common
            // border.
            EXPECT_TRUE(near(ToWorldPosition(neighbor), at, 17.3205f));
            EXPECT_EQ(CubeDistance(neighbor, face), 1);
            // There are two functions of this name, one in each namespace; they must agree on who
            // the neighbours are.
            EXPECT_EQ(std::ranges::count(OrvexMath::Neighbors(face), neighbor), 1);
        }
        const auto corners = Corners(face);
        for (int i = 0; i < 6; ++i) {  // the west one first, then to the right round
            const glm::vec3 corner = ToWorldPosition(corners[i]);
            // Corner counts against the order of Corners and HexCornerOffset counts along with it.
            // For i from 0 to 5 the numbers run from 3 down to -2 and from -2 up to 3, so both
            // must take negative ones.
            EXPECT_TRUE(near(corner, Corner(at, 10, 3 - i), 0));
            EXPECT_TRUE(near(corner, HexCornerOffset(face, i - 2), 0));
            for (const Face& touched : Touches(corners[i]))
                EXPECT_TRUE(near(ToWorldPosition(touched), corner, 10));
            for (const Vertex& next : Adjacent(corners[i]))
                EXPECT_TRUE(near(ToWorldPosition(next), corner, 10));
            // Each of its edges leads to one of them.
            for (const HexEdgeIndex& edge : Protrudes(corners[i]))
                EXPECT_EQ(std::ranges::count(Endpoints(edge), corners[i]), 1);
        }
        for (const HexEdgeIndex& border : Borders(face)) {
            EXPECT_EQ(std::ranges::count(Joins(border), face), 1);
            const auto ends = Endpoints(border);
            // Both ends of a border are corners of the tile; the distance of 10 below rules out
            // that one corner is counted twice.
            EXPECT_EQ(std::ranges::count(corners, ends[0]) + std::ranges::count(corners, ends[1]), 2);
            EXPECT_TRUE(near(ToWorldPosition(ends[0]), ToWorldPosition(ends[1]), 10));
        }
    }
}

TEST(Hex, LinesAndRounding) {
    const Face far(3, -1, -2);
    EXPECT_THAT(CubeLine(far, far), ElementsAre(far));
    EXPECT_THAT(CubeLine(kMiddle, Face(2, 0, -2)), ElementsAre(kMiddle, Face(1, 0, -1), Face(2, 0, -2)));
    // Both halves go to zero here. Rounding them away from zero would give (1, -1, 0), which is
    // also a tile, but another one.
    EXPECT_EQ(CubeRounded({0.5f, -0.5f, 0}), Face(0, 0, 0));
    // Rounding each number alone gives (1, -1, -1), whose sum is not 0. The first one moved
    // furthest, by 0.45, so it is worked out again from the other two: 1 + 1 = 2.
    EXPECT_EQ(CubeRounded({1.45f, -0.8f, -0.65f}), Face(2, -1, -1));
}

TEST(Hex, ThreeSectorsShareTheBoard) {
    std::map<FactionColor, int> tiles;
    // Radius 7 holds 169 tiles: the middle, which is nobody's, and 3 * 56.
    for (const Face& face : TilesInRange(kMiddle, 7)) ++tiles[HexGrid::CubeIndexToFaction(face)];
    EXPECT_THAT(tiles, ElementsAre(std::pair(Faction::UNSET_FACTION, 1), std::pair(Faction::RED, 56),
                                   std::pair(Faction::BLUE, 56), std::pair(Faction::YELLOW, 56)));
    const Face ring[] = {{-1, 1, 0}, {0, 1, -1}, {1, 0, -1}, {1, -1, 0}, {0, -1, 1}, {-1, 0, 1}};
    const FactionColor expected[] = {Faction::RED,    Faction::RED,  Faction::YELLOW,
                                     Faction::YELLOW, Faction::BLUE, Faction::BLUE};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(HexGrid::CubeIndexToFaction(ring[i]), expected[i]);
    // A corner belongs to the faction of the tile that its index names.
    EXPECT_EQ(HexGrid::CubeIndexToFaction(Vertex(0, 1, -1, L)), Faction::RED);
}

TEST(Hex, TextsAreTheKeysOfRecords) {
    EXPECT_EQ(ToText(Face(0, -1, 1)), "[0,-1,1]");
    EXPECT_EQ(ToText(Vertex(2, -1, -1, R)), "[2,-1,-1,R]");
    EXPECT_EQ(ToText(HexEdgeIndex{0, 0, 0, HexEdgeSide::W}), "[0,0,0,W]");

    EXPECT_EQ(ParseHex<Face>("[1,-2,1]"), Face(1, -2, 1));
    // Quotes, spaces and a plus sign are accepted as well as the form that ToText writes.
    EXPECT_EQ(ParseHex<Face>("'1, -2 ,+1'"), Face(1, -2, 1));
    // The side may be a letter at the end, a word in front or a number at the end; all three name
    // the same corner.
    for (const char* text : {"[0,0,0,R]", "RIGHT,0,0,0", "0,0,0,1"})
        EXPECT_EQ(ParseHex<Vertex>(text), Vertex(0, 0, 0, R)) << text;
    EXPECT_EQ(ParseHex<Vertex>("LEFT,2,-1,-1"), Vertex(2, -1, -1, L));
    EXPECT_EQ(ParseHex<HexEdgeIndex>("1,0,-1,2"), (HexEdgeIndex{1, 0, -1, HexEdgeSide::W}));
    // Too few numbers, something that isn't a number and one too large for 32 bits give no result,
    // rather than a tile with wrong coordinates.
    for (const char* text : {"", "[1,2]", "[1,x,2]", "[1,2,99999999999]"}) EXPECT_FALSE(ParseHex<Face>(text));
    for (const char* text : {"[0,0,0]", "[0,0,0,N]", "LEFT,0,0"}) EXPECT_FALSE(ParseHex<Vertex>(text));
    // Edges have the sides 0 to 2, so 3 is refused.
    EXPECT_FALSE(ParseHex<HexEdgeIndex>("0,0,0,3"));

    const Vertex vertex(1, 2, -3, R);
    EXPECT_EQ(Vertex(ToProto(vertex)), vertex);
    EXPECT_EQ(Face(ToProto(Face(1, 2, -3))), Face(1, 2, -3));
    EXPECT_NE(vertex, Vertex(1, 2, -3, L));
}

}  // namespace
}  // namespace Orvex
