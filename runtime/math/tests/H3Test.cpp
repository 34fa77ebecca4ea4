/*
 * Tests the H3 grid functions against published cells, centres and outlines, and against each
 * other. The tables feed two tests directly, and the cells of the first also serve as parents
 * whose children must lead back to them. Pentagons run through all of it, because they have fewer
 * children and other corner counts than hexagons. The last test feeds in values that are no cells
 * and expects them to be left out or answered with 0.
 */
#include "runtime/math/H3.h"

#include <gtest/gtest.h>

using namespace Orvex;

namespace {

// One row ties a place and a resolution to the cell around it, and that cell to its centre and
// number of corners. The place usually differs from the centre.
struct Case {
    LatLng place;
    int resolution;
    H3Index cell;
    LatLng middle;
    // Pentagons have 5 corners at even resolutions and 10 at odd ones, where each side crosses an
    // edge of the icosahedron and gains a corner there. Every hexagon in the table has 6, but one
    // that crosses such an edge can have more.
    size_t corners;
};

// Published values: every resolution, both poles, all twelve pentagons.
constexpr Case kCases[] = {
    {{52.52, 13.405}, 0, 0x801ffffffffffff, {48.758349723584, 18.303044480638}, 6},
    {{-33.8688, 151.2093}, 1, 0x81be3ffffffffff, {-34.388445323561, 154.182297755288}, 6},
    {{40.7128, -74.006}, 2, 0x822a17fffffffff, {40.858416147423, -73.781927991952}, 6},
    {{35.6762, 139.6503}, 3, 0x832f5afffffffff, {35.838798151243, 140.141719262842}, 6},
    {{-22.9068, -43.1729}, 4, 0x84a8a07ffffffff, {-22.920993434139, -43.303859636109}, 6},
    {{1.3521, 103.8198}, 5, 0x856520dbfffffff, {1.276520883682, 103.813889798993}, 6},
    {{64.1466, -21.9426}, 6, 0x86075dd4fffffff, {64.149740834114, -21.90997164372}, 6},
    {{-54.8019, -68.303}, 7, 0x87df45175ffffff, {-54.798511230909, -68.310568624567}, 6},
    {{52.52, 13.405}, 8, 0x881f1d4895fffff, {52.520226045745, 13.399325573889}, 6},
    {{-33.8688, 151.2093}, 9, 0x89be0e35cbbffff, {-33.867338589226, 151.210411566524}, 6},
    {{40.7128, -74.006}, 10, 0x8a2a10728907fff, {40.712378204428, -74.005642577171}, 6},
    {{35.6762, 139.6503}, 11, 0x8b2f5a363ba0fff, {35.676184636811, 139.650379563196}, 6},
    {{-22.9068, -43.1729}, 12, 0x8ca8a06a0136dff, {-22.906811175364, -43.172985075647}, 6},
    {{1.3521, 103.8198}, 13, 0x8d652636d87663f, {1.352119872164, 103.819790695661}, 6},
    {{64.1466, -21.9426}, 14, 0x8e075dd4b890c2f, {64.146588627287, -21.942599680558}, 6},
    {{-54.8019, -68.303}, 15, 0x8fdf45175542186, {-54.801902161448, -68.303003201333}, 6},
    {{90, 0}, 0, 0x8001fffffffffff, {79.242398509759, 38.02340700797}, 6},
    {{-90, 0}, 0, 0x80f3fffffffffff, {-79.242398509759, -141.97659299203}, 6},
    {{90, 0}, 3, 0x830326fffffffff, {89.619043013054, 112.804321489221}, 6},
    {{-90, 0}, 3, 0x83f293fffffffff, {-89.606536822563, 0.579518334181}, 6},
    {{90, 0}, 9, 0x890326233abffff, {89.998905699963, -63.316532385675}, 6},
    {{-90, 0}, 9, 0x89f29380e0fffff, {-89.998635246899, -120.864576729801}, 6},
    {{90, 0}, 12, 0x8c0326233ab03ff, {89.999938974591, -20.88807086736}, 6},
    {{-90, 0}, 12, 0x8cf29380e0d0dff, {-89.999938974591, 159.111929139817}, 6},
    {{90, 0}, 15, 0x8f0326233ab0399, {89.999995905445, -36.178599030869}, 6},
    {{-90, 0}, 15, 0x8ff29380e0d0cc4, {-89.999994600261, -173.625376340099}, 6},
    // pentagons
    {{64.700000127935, 10.536199075468}, 3, 0x830800fffffffff, {64.700000127935, 10.536199075468}, 10},
    {{50.103201482241, -143.478490015025}, 8, 0x881c000001fffff, {50.103201482241, -143.478490015025}, 5},
    {{39.100000033976, 122.300000407787}, 13, 0x8d300000000003f, {39.100000033976, 122.300000407787}, 10},
    {{23.717925271223, -67.132326366436}, 2, 0x824c07fffffffff, {23.717925271223, -67.132326366436}, 5},
    {{10.447345187511, 58.157705839573}, 7, 0x876200000ffffff, {10.447345187511, 58.157705839573}, 10},
    {{2.300882111627, -5.245390296777}, 12, 0x8c74000000001ff, {2.300882111627, -5.245390296777}, 5},
    {{-2.300882111627, 174.754609703223}, 1, 0x817e3ffffffffff, {-2.300882111627, 174.754609703223}, 10},
    {{-10.447345187511, -121.842294160427}, 6, 0x869000007ffffff, {-10.447345187511, -121.842294160427}, 5},
    {{-23.717925271223, 112.867673633564}, 11, 0x8ba600000000fff, {-23.717925271223, 112.867673633564}, 10},
    {{-39.100000033976, -57.699999592213}, 0, 0x80c3fffffffffff, {-39.100000033976, -57.699999592213}, 5},
    {{-50.103201482241, 36.521509984975}, 5, 0x85d60003fffffff, {-50.103201482241, 36.521509984975}, 10},
    {{-64.700000127935, -169.463800924532}, 10, 0x8aea00000007fff, {-64.700000127935, -169.463800924532}, 5},
};

// The corners are kept in their published order, which the test checks; with which of them an
// outline begins is left open.
struct Outline {
    H3Index cell;
    std::vector<LatLng> corners;
};

// An ordinary cell, one that bends over an edge of the icosahedron, and pentagons of both kinds.
const Outline kOutlines[] = {
    {0x8c1f1d48945d9ff,
     {{52.520084681, 13.40498487},
      {52.519998091, 13.404939651},
      {52.519937617, 13.405047905},
      {52.519963733, 13.405201378},
      {52.520050323, 13.405246597},
      {52.520110796, 13.405138343}}},
    {0x85f3b207fffffff,
     {{-79.920456255, 156.800642135},
      {-79.916010174, 156.339985078},
      {-79.989308453, 156.061881968},
      {-80.067525336, 156.247266545},
      {-80.069843689, 156.481038323},
      {-80.068888061, 156.737047358},
      {-79.998227298, 156.989974787}}},
    {0x864c00007ffffff,
     {{23.739952769, -67.119625132},
      {23.735788589, -67.151287358},
      {23.706936191, -67.15674033},
      {23.693270309, -67.128458633},
      {23.713672552, -67.105520378}}},
    {0x8b9000000000fff,
     {{-10.4475264, -121.842288634},
      {-10.447451028, -121.842159669},
      {-10.447396016, -121.842117203},
      {-10.447252106, -121.842150243},
      {-10.447195388, -121.842190322},
      {-10.447181819, -121.842339705},
      {-10.447201778, -121.842406942},
      {-10.447337302, -121.842466226},
      {-10.447406355, -121.842467702},
      {-10.447503682, -121.842354958}}},
};

// Longitudes are compared as plain numbers, so 180 and -180 would count as far apart.
void ExpectNear(LatLng a, LatLng b, double degrees) {
    EXPECT_NEAR(a.Latitude, b.Latitude, degrees);
    EXPECT_NEAR(a.Longitude, b.Longitude, degrees);
}

}  // namespace

TEST(H3Test, MatchesPublishedCells) {
    for (const Case& c : kCases) {
        // Names the cell in hexadecimal when a check fails, since the loop hides which row it was.
        SCOPED_TRACE(testing::Message() << std::hex << c.cell);
        EXPECT_EQ(geoToH3(c.place, c.resolution), c.cell);
        // The meridians meet at the poles.
        ExpectNear(h3ToGeo(c.cell), c.middle, std::abs(c.middle.Latitude) > 89.99 ? 1e-6 : 1e-9);
        EXPECT_EQ(h3ToGeoBoundary(c.cell).size(), c.corners);
        EXPECT_EQ(h3GetResolution(c.cell), c.resolution);
        EXPECT_TRUE(h3IsValid(c.cell));
        // The rows for pentagons use the centre itself as the place, and this comparison relies on
        // it. A hexagon added with its own centre as the place would fail here.
        EXPECT_EQ(h3IsPentagon(c.cell), c.place == c.middle);
    }
}

TEST(H3Test, OutlinesRunCounterClockwiseThroughPublishedCorners) {
    for (const Outline& outline : kOutlines) {
        SCOPED_TRACE(testing::Message() << std::hex << outline.cell);
        std::vector<LatLng> corners = h3ToGeoBoundary(outline.cell);
        // Must stop the test on a mismatch, because the loop below uses one index for both lists.
        ASSERT_EQ(corners.size(), outline.corners.size());
        // Finds the corner closest to the first published one, so that both lists can start at the
        // same place.
        auto first = std::ranges::min_element(corners, {}, [&](LatLng corner) {
            return std::hypot(corner.Latitude - outline.corners[0].Latitude,
                              corner.Longitude - outline.corners[0].Longitude);
        });
        // Rotating keeps the order, so an outline that runs the other way round still fails.
        std::rotate(corners.begin(), first, corners.end());
        // The published corners have nine decimals, which is why the tolerance is wider than for
        // the centres.
        for (size_t i = 0; i < corners.size(); ++i) ExpectNear(corners[i], outline.corners[i], 2e-9);
    }
}

TEST(H3Test, ParentsAndChildrenMatch) {
    EXPECT_EQ(h3ToParent(0x8c1f1d48945d9ff, 10), 0x8a1f1d48945ffffu);
    // Resolution 13 is finer than the cell's own 12, so there is no parent, and 0 stands for that.
    EXPECT_EQ(h3ToParent(0x8c1f1d48945d9ff, 13), 0u);
    // A pentagon has six children instead of seven. The child digit occupies the bits above 0x1ff
    // and runs 0, 2, 3, 4, 5, 6; the one with digit 1, which would end in 3ff, doesn't exist.
    EXPECT_EQ(h3ToChildren(0x8b9000000000fff, 12),
              (std::vector<H3Index>{0x8c90000000001ff, 0x8c90000000005ff, 0x8c90000000007ff,
                                    0x8c90000000009ff, 0x8c9000000000bff, 0x8c9000000000dff}));
    for (const Case& c : kCases) {
        // Three steps finer make 7 * 7 * 7 = 343 children for a hexagon and 1 + 5 * 57 = 286 for a
        // pentagon. The limit matters for cells near the finest resolution; at 15 a cell is its
        // own only child.
        int finer = std::min(c.resolution + 3, kH3MaxResolution);
        std::vector<H3Index> children = h3ToChildren(c.cell, finer);
        // The count is worked out separately from the list, so the two must agree for pentagons
        // too.
        EXPECT_EQ(int64_t(children.size()), maxUncompactSize({&c.cell, 1}, finer));
        for (H3Index child : children) {
            EXPECT_EQ(h3ToParent(child, c.resolution), c.cell);
            // The centre of a child has to fall into that same child, which checks both directions
            // of the conversion on far more cells than the table holds.
            EXPECT_EQ(geoToH3(h3ToGeo(child), finer), child);
        }
    }
}

TEST(H3Test, UncompactLeavesOutWhatIsNoCellOrTooFine) {
    H3Index fine = 0x8c1f1d48945d9ff, coarse = h3ToParent(0x8c1f1d48945d9ff, 11);
    // No cell, a base cell too many, a digit missing, the child that a pentagon hasn't got, a finer cell.
    std::vector<H3Index> cells{fine,
                               0,
                               0x80f5fffffffffff,
                               0x811fbffffffffff | 7ull << 42,
                               0x81087ffffffffff,
                               h3ToChildren(fine, 13)[0],
                               coarse};
    // One for `fine`, which already has resolution 12, and seven for `coarse`, one step above it.
    // The other entries add nothing; the base cell in the third is 122, while the last one is 121.
    EXPECT_EQ(maxUncompactSize(cells, 12), 8);
    std::vector<H3Index> all = uncompact(cells, 12);
    ASSERT_EQ(all.size(), 8u);
    // The result follows the order of the input: first the cell passed through unchanged, then the
    // children of the coarse one.
    EXPECT_EQ(all[0], fine);
    EXPECT_EQ(h3ToParent(all[1], 11), coarse);
    // This is 7 to the power of 15, all descendants of a hexagon from the coarsest to the finest
    // resolution. It doesn't fit into 32 bits, and only the count is asked for, as the list would
    // be far too large.
    EXPECT_EQ(maxUncompactSize(std::vector{h3ToParent(fine, 0)}, 15), 4747561509943);

    // The finest resolution is 15, so 16 gives no cell, and neither does a latitude that is not a
    // number.
    EXPECT_EQ(geoToH3({52, 13}, 16), 0u);
    EXPECT_EQ(geoToH3({std::nan(""), 13}, 5), 0u);
}
