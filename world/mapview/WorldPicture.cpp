/*
 * Draws the flat Mercator map and answers whether a place is land, both from the same rough
 * outlines. Coasts() turns these once into points of the picture, and Crossings cuts an outline at
 * one height. Draw fills between the cuts while IsLand counts them, so the picture and the answer
 * follow the same coasts. Places leave here as parts of the side, so that callers can scale them
 * to a size of their own.
 */
#include "world/mapview/WorldPicture.h"

#include "engine/render/Color.h"
#include "maps/Mercator.h"

namespace Orvex::WorldPicture {

namespace WebMercator = Corvane::Platform::Maps::WebMercator;

// Coasts as longitudes and latitudes, coarse enough for a picture.
static const std::vector<std::vector<glm::vec2>> kLands{
    // The Americas and what lies around them
    {{-168, 66}, {-156, 71}, {-125, 70}, {-95, 72},  {-82, 68},  {-95, 60},  {-92, 57},  {-82, 55},
     {-79, 52},  {-77, 60},  {-65, 59},  {-56, 52},  {-66, 50},  {-60, 46},  {-70, 43},  {-75, 38},
     {-81, 31},  {-80, 25},  {-84, 30},  {-97, 27},  {-97, 20},  {-90, 21},  {-87, 20},  {-88, 15},
     {-83, 10},  {-78, 8},   {-85, 11},  {-95, 16},  {-105, 20}, {-112, 29}, {-114, 31}, {-110, 23},
     {-117, 33}, {-124, 40}, {-124, 48}, {-135, 58}, {-152, 60}, {-165, 55}, {-158, 59}, {-166, 62}},
    {{-60, 82}, {-25, 83}, {-18, 75}, {-25, 70}, {-42, 60}, {-52, 65}, {-55, 70}, {-70, 77}},
    {{-90, 73}, {-72, 74}, {-62, 66}, {-74, 64}, {-85, 70}},
    {{-118, 73}, {-105, 73}, {-102, 69}, {-116, 69}},
    {{-92, 82}, {-64, 83}, {-78, 76}, {-90, 77}},
    {{-85, 22}, {-75, 20}, {-77, 19.8f}},
    {{-78, 8},
     {-72, 12},
     {-62, 10},
     {-50, 0},
     {-35, -6},
     {-39, -15},
     {-48, -26},
     {-58, -35},
     {-65, -42},
     {-68, -53},
     {-74, -50},
     {-73, -37},
     {-70, -18},
     {-81, -5}},
    // Africa
    {{-6, 35},
     {10, 37},
     {20, 32},
     {33, 31},
     {43, 12},
     {51, 12},
     {40, -4},
     {40, -16},
     {35, -24},
     {28, -33},
     {18, -34},
     {12, -17},
     {13, -5},
     {9, 4},
     {-8, 5},
     {-17, 14},
     {-16, 22},
     {-10, 30}},
    {{49, -12}, {50, -16}, {47, -25}, {43, -22}, {44, -16}},
    // Europe and Asia
    {{-9, 37},  {-9, 43},  {-2, 43},  {-1, 46},  {-5, 48},  {2, 51},   {8, 54},   {8, 57},   {11, 56},
     {14, 54},  {20, 55},  {24, 59},  {30, 60},  {22, 61},  {25, 65},  {22, 66},  {17, 61},  {17, 57},
     {13, 56},  {11, 59},  {6, 58},   {5, 62},   {15, 69},  {26, 71},  {41, 67},  {34, 65},  {44, 66},
     {55, 68},  {70, 73},  {80, 73},  {105, 78}, {115, 74}, {140, 73}, {160, 70}, {180, 69}, {178, 63},
     {163, 60}, {163, 56}, {156, 51}, {155, 58}, {142, 59}, {135, 54}, {141, 52}, {135, 43}, {128, 40},
     {129, 35}, {126, 35}, {125, 40}, {121, 39}, {118, 38}, {122, 37}, {119, 35}, {122, 30}, {114, 22},
     {108, 21}, {109, 12}, {105, 9},  {101, 13}, {103, 2},  {98, 8},   {97, 17},  {92, 22},  {87, 21},
     {80, 15},  {80, 10},  {77, 8},   {73, 18},  {67, 25},  {57, 26},  {50, 30},  {56, 24},  {59, 22},
     {52, 16},  {44, 13},  {35, 28},  {36, 36},  {27, 37},  {27, 41},  {40, 41},  {37, 45},  {30, 46},
     {28, 41},  {23, 40},  {23, 36},  {19, 42},  {13, 45},  {18, 40},  {16, 38},  {9, 44},   {3, 43},
     {0, 39},   {-5, 36}},
    {{-5, 50}, {1, 51}, {0, 54}, {-3, 58}, {-6, 56}, {-3, 54}},
    {{-10, 52}, {-6, 52}, {-6, 55}, {-9, 54}},
    {{-24, 65}, {-14, 65}, {-18, 63}},
    {{130, 32}, {136, 34}, {141, 36}, {142, 40}, {140, 41}, {139, 38}, {132, 35}},
    {{140, 42}, {145, 43}, {142, 45}},
    // The south-east
    {{95, 5}, {104, -2}, {106, -6}, {101, -2}},
    {{109, 1}, {117, 7}, {118, 1}, {114, -4}, {110, -2}},
    {{106, -6}, {114, -7}, {114, -8}, {106, -7}},
    {{119, 0}, {124, 1}, {121, -2}, {122, -5}, {120, -5}},
    {{120, 18}, {122, 17}, {126, 7}, {122, 7}, {120, 14}},
    {{131, -1}, {141, -3}, {150, -10}, {141, -9}, {133, -4}},
    {{114, -22},
     {122, -18},
     {130, -12},
     {136, -12},
     {140, -17},
     {142, -11},
     {146, -19},
     {153, -26},
     {150, -37},
     {144, -38},
     {138, -35},
     {131, -31},
     {124, -33},
     {115, -34}},
    {{145, -41}, {148, -41}, {147, -43}},
    {{173, -35}, {178, -38}, {175, -41}, {174, -38}},
    {{173, -41}, {170, -46}, {167, -46}}};

// At zoom 0 the whole world is one unit wide, with its origin at the top left. Taking the half off
// moves the origin to the middle, and the latitude is subtracted the other way round so that north
// is up. Longitude 90 on the equator gives 0.25, 0.
glm::vec2 PlaceOf(double latitude, double longitude) {
    return {float(WebMercator::FromLongitude(longitude, 0) - 0.5),
            float(0.5 - WebMercator::FromLatitude(latitude, 0))};
}

// In points of the picture, from its top left.
static glm::vec2 PointOf(double latitude, double longitude) {
    const glm::vec2 place = PlaceOf(latitude, longitude);
    // Turns y round again, since rows count downwards: 0.25, 0 becomes 768, 512.
    return glm::vec2(0.5f + place.x, 0.5f - place.y) * float(kSide);
}

static const std::vector<std::vector<glm::vec2>>& Coasts() {
    static const auto kCoasts = [] {
        auto coasts = kLands;
        for (auto& coast : coasts)
            for (glm::vec2& point : coast) point = PointOf(point.y, point.x);
        return coasts;
    }();
    return kCoasts;
}

// Where the coast crosses that height. It is land between the first and the second, the third and the fourth,
// and so on.
static std::vector<float> Crossings(const std::vector<glm::vec2>& coast, float row) {
    std::vector<float> crossings;
    for (size_t i = 0; i < coast.size(); ++i) {
        // The remainder joins the last point to the first, so outlines needn't repeat their start.
        // A closed outline crosses any height an even number of times, which the pairs rely on.
        const glm::vec2 &a = coast[i], &b = coast[(i + 1) % coast.size()];
        // An edge counts if just one end is below the row. A corner right on the row thus counts
        // once where the coast passes through, and level edges drop out, which also keeps the
        // divisor from being 0. From 0, 0 to 10, 20 the row 5 is met at 5 / 20 * 10 = 2.5.
        if ((a.y > row) != (b.y > row)) crossings.push_back(a.x + (row - a.y) / (b.y - a.y) * (b.x - a.x));
    }
    // Edges come in the order of the outline, not from left to right.
    std::ranges::sort(crossings);
    return crossings;
}

bool IsLand(const LatLng& place) {
    const glm::vec2 at = PointOf(place.Latitude, place.Longitude);
    return std::ranges::any_of(Coasts(), [&](const auto& coast) {
        // An odd number of crossings to the left means inside. With crossings at 100 and 300, x =
        // 200 has one and is land, 350 has two and is sea. Each outline is counted by itself, so
        // where two overlap it is still land.
        return std::ranges::count_if(Crossings(coast, at.y), [&](float x) { return x < at.x; }) % 2;
    });
}

Image Draw() {
    Image image({kSide, kSide});
    const uint32_t sea = PackColor(Rgb(0x8CC7E0)), land = PackColor(Rgb(0xDCE6B4));
    // Copies the packed colour as it lies in memory, so the image must hold four bytes for each
    // point.
    const auto paint = [&](int x, int y, uint32_t color) { memcpy(image.At(x, y), &color, 4); };
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) paint(x, y, sea);
    for (const auto& coast : Coasts())
        for (int y = 0; y < kSide; ++y) {
            // Measured through the middle of the row of points.
            const std::vector<float> crossings = Crossings(coast, float(y) + 0.5f);
            for (size_t i = 0; i + 1 < crossings.size(); i += 2)
                for (int x = std::max(int(crossings[i]), 0); x < std::min(int(crossings[i + 1]), kSide); ++x)
                    paint(x, y, land);
        }
    return image;
}

Image DrawGrid() {
    constexpr int kCells = 24;
    Image image({kSide, kSide});
    const uint32_t line = PackColor(Rgb(0xFFFFFF, 0.45f));
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            // 1024 points don't divide evenly by 24, so the remainder decides: it is below 24 at
            // just one point in each cell. x = 42 gives 1008 and no line, x = 43 gives 1032 % 1024
            // = 8 and a line. Lines across are evenly spaced in the picture, and so not in degrees
            // of latitude.
            const bool isLine = x * kCells % kSide < kCells || y * kCells % kSide < kCells;
            if (isLine) memcpy(image.At(x, y), &line, 4);
        }
    return image;
}

}  // namespace Orvex::WorldPicture
