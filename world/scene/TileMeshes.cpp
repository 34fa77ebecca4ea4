/*
 * Builds the drawable form of one map tile: flat triangles for ground, land use, houses and water,
 * and ribbons for streets and house outlines. The constructor does all the work: areas go through
 * AddArea, streets through AddStreets, which reads them with ForEachStrip. Colours carry surface
 * ids rather than paint, except for the outlines. Within a mesh the order of adding decides what
 * is seen, so calls can't be swapped freely. On the finest level the same strips also yield the
 * straight stretches.
 */
#include "world/scene/TileMeshes.h"

#include "world/scene/Ribbon.h"

namespace Orvex {

using namespace Corvane::Platform::Maps;

namespace {

// The indices of an area count from its own first point, so they are shifted by the vertices
// already in the mesh: index 2, added to a mesh of 4 vertices, becomes 6. The number must be taken
// before the points are inserted.
void AddArea(const AreaFeature& area, const Color& id, Mesh& mesh) {
    const auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), area.points.begin(), area.points.end());
    mesh.colors.insert(mesh.colors.end(), area.points.size(), id);
    for (const uint32_t index : area.indices) mesh.triangles.push_back(first + index);
}

struct Street {
    FeatureKind kind;
    float halfWidth;  // scene units on the finest level
    // Goes into the second channel of the street's colour, for rim and face alike.
    float rank;
};
// The widest are drawn last.
constexpr Street kStreets[] = {{FeatureKind::PATH, 0.7f, 0},          {FeatureKind::FOOTWAY, 0.7f, 0},
                               {FeatureKind::PEDESTRIAN, 1.4f, 0},    {FeatureKind::MINOR_ROAD, 2.3f, 0},
                               {FeatureKind::MAJOR_ROAD, 3.5f, 0.5f}, {FeatureKind::HIGHWAY, 5, 1}};
// Added to half the width for the rims: a minor road gets 2.3 + 0.4 = 2.7 under a face of 2.3,
// which leaves 0.4 in sight on both sides.
constexpr float kRim = 0.4f;

// Streets seen from afar are drawn wider than they are.
float Widened(int level) {
    // Indexed by the levels below the finest: 17 takes 1 and 14 takes 2.8. The clamp gives level 8
    // and all below it 70, and a level above the finest 1.
    constexpr float kFactors[] = {1, 1.2f, 1.7f, 2.8f, 4.6f, 8, 14, 24, 40, 70};
    return kFactors[std::clamp(kFinestLevel - level, 0, int(std::size(kFactors)) - 1)];
}

// Calls it with each line of the street, without points that lie too close to each other.
template <class Visit>
void ForEachStrip(const MapTile& tile, const Street& street, Visit visit) {
    tile.ForEach<LinearFeature>(MapLayer::ROADS, street.kind, [&](const LinearFeature& lines) {
        auto next = lines.points.begin();
        // The points of all lines follow one another and lineStrips holds their counts: 3 and 2
        // mean points 0 to 2, then 3 and 4. The counts must not add up to more than there are
        // points.
        for (const uint32_t count : lines.lineStrips) {
            std::vector<glm::vec3> strip(next, next + count);
            next += count;
            const auto meet = [](const glm::vec3& a, const glm::vec3& b) {
                return glm::distance(a, b) < 1e-3f;
            };
            // Of points that meet the first stays, so a line whose points all meet still reaches
            // visit, with a single point.
            strip.erase(std::unique(strip.begin(), strip.end(), meet), strip.end());
            visit(strip);
        }
    });
}

void AddStreets(const MapTile& tile, float unit, Mesh& mesh) {
    const auto draw = [&](const Street& street, float halfWidth, float face) {
        Ribbon ribbon(mesh, Color(face, street.rank, 0, 1));
        ribbon.round = true;
        ForEachStrip(tile, street, [&](const auto& strip) { ribbon.Add(strip, halfWidth * unit); });
    };
    // All rims come before all faces, so that at a crossing the face of one street covers the rim
    // of the other.
    for (const Street& street : kStreets) draw(street, street.halfWidth + kRim, 0);
    // Must be read between the two passes: the index count at this moment is where the faces
    // begin.
    mesh.rangeStarts = {uint32_t(mesh.triangles.size())};
    for (const Street& street : kStreets) draw(street, street.halfWidth, 1);
}

// Kinds without a case of their own become park, so a new kind of land use shows as park until it
// is listed.
Color IdOf(FeatureKind kind) {
    switch (kind) {
        case FeatureKind::WOOD:
        case FeatureKind::FOREST:
        case FeatureKind::NATURE_RESERVE:
            return SurfaceId::kWood;
        case FeatureKind::URBAN_AREA:
        case FeatureKind::RESIDENTIAL:
        case FeatureKind::COMMERCIAL:
        case FeatureKind::RETAIL:
        case FeatureKind::INDUSTRIAL:
        case FeatureKind::PEDESTRIAN:
        case FeatureKind::PARKING:
            return SurfaceId::kTown;
        default:
            return SurfaceId::kPark;
    }
}

}  // namespace

TileMeshes::TileMeshes(const MapTile& tile, Houses houses)
    : terrain(std::make_shared<Mesh>()),
      water(std::make_shared<Mesh>()),
      roads(std::make_shared<Mesh>()),
      outlines(std::make_shared<Mesh>()),
      isFinest(tile.coord.zoom == kFinestLevel) {
    terrain->vertices = {{0, 0, 0}, {1, 0, 0}, {0, 0, 1}, {1, 0, 1}};
    // Wound to face up: for the first triangle (0, 0, 1) x (1, 0, 0) = (0, 1, 0).
    terrain->triangles = {0, 2, 1, 2, 3, 1};
    terrain->colors.assign(4, SurfaceId::kGround);
    // All lie in one plane: what comes later covers what was there.
    tile.ForEach<AreaFeature>(MapLayer::LANDUSE, kAnyKind,
                              [&](const AreaFeature& area) { AddArea(area, IdOf(area.kind), *terrain); });
    tile.ForEach<AreaFeature>(MapLayer::WATER, kAnyKind,
                              [&](const AreaFeature& area) { AddArea(area, SurfaceId::kWater, *water); });
    if (houses != Houses::None)
        tile.ForEach<BuildingFeature>(MapLayer::BUILDINGS, kAnyKind, [&](const BuildingFeature& house) {
            const bool isPublic =
                house.kind == FeatureKind::PLACE_OF_WORSHIP || house.kind == FeatureKind::SCHOOL;
            AddArea(house, isPublic ? SurfaceId::kPublicHouse : SurfaceId::kHouse, *terrain);
            if (houses != Houses::Outlined) return;
            constexpr float kOutline = 0.0035f;
            Ribbon ribbon(*outlines, Color(0.45f, 0.36f, 0.3f, 0), Color(0.45f, 0.36f, 0.3f, 0.75f));
            // A house cut by the edge of the tile yields an open line, so no outline is drawn
            // along the seam between tiles.
            for (const auto& line : OutlinesOf(house.points, house.indices)) ribbon.Add(line, kOutline);
        });
    // Turns scene units into parts of the tile's side. If the side is 200 scene units and the
    // factor 1, the 5 of a highway become 0.025.
    const float unit = Widened(tile.coord.zoom) / (float(tile.Size()) * kMapScale);
    AddStreets(tile, unit, *roads);
    if (isFinest)
        for (const Street& street : kStreets)
            ForEachStrip(tile, street, [&](const auto& strip) {
                // Points in the middle of a straight run are dropped first, so that it makes one
                // long stretch instead of many short ones. A strip with fewer than two points
                // makes none.
                const auto points = CleanupLines(strip);
                for (size_t i = 1; i < points.size(); ++i)
                    stretches.push_back({points[i - 1], points[i], street.halfWidth * unit});
            });
    for (Mesh* mesh : {terrain.get(), water.get(), roads.get(), outlines.get()}) mesh->GetBounds();
}

}  // namespace Orvex
