#pragma once

#include <glm/vec3.hpp>

#include <array>
#include <memory>
#include <tuple>
#include <vector>

#include "engine/text/EnumNames.h"
#include "maps/TileCoord.h"

namespace Corvane::Platform::Maps {

// Numbers and names are those of the messages that bring the tiles.
NAMED_ENUM(MapLayer, int32_t, UNDEFINED, BOUNDARIES, BUILDINGS, LANDMASS, LANDUSE, PLACES, POIS, ROADS,
           TRANSIT, WATER, DEBUG_TILE_BOUNDARIES)
NAMED_ENUM(FeatureKind, int32_t, UNDEFINED, BASIN, CANAL, CEMETERY, CINEMA, COLLEGE, COMMERCIAL, COMMON, DAM,
           DITCH, DOCK, DRAIN, FARM, FARMLAND, FARMYARD, FOOTWAY, FOREST, GARDEN, GLACIER, GOLF_COURSE, GRASS,
           HIGHWAY, HOSPITAL, HOTEL, INDUSTRIAL, LAKE, LAND, LIBRARY, MAJOR_ROAD, MEADOW, MINOR_ROAD,
           NATURE_RESERVE, OCEAN, PARK, PARKING, PATH, PEDESTRIAN, PITCH, PLACE_OF_WORSHIP, PLAYA, PLAYGROUND,
           QUARRY, RAILWAY, RECREATION_AREA, RESERVOIR, RESIDENTIAL, RETAIL, RIVER, RIVERBANK, RUNWAY, SCHOOL,
           SPORTS_CENTER, STADIUM, STREAM, TAXIWAY, THEATRE, UNIVERSITY, URBAN_AREA, WATER, WETLAND, WOOD,
           DEBUG_TILE_OUTLINE, DEBUG_TILE_SURFACE, OTHER, COUNTRY, REGION, CITY, TOWN, AIRPORT, BAY, BOROUGH,
           FJORD, HAMLET, MILITARY, NATIONAL_PARK, NEIGHBORHOOD, PEAK, PRISON, PROTECTED_AREA, REEF, ROCK,
           SAND, SCRUB, SEA, STRAIT, VALLEY, VILLAGE, LIGHT_RAIL, PLATFORM, STATION, SUBWAY)
constexpr FeatureKind kAnyKind{2000};

// What the map shows at a place. Points lie between 0 and 1 within the tile, x to the east and z to the
// north.
struct MapTileFeature {
    FeatureKind kind{};
    MapLayer layer{};
    std::vector<glm::vec3> points;

    // Only newer tiles bring one along.
    struct LabelInfo {
        int priority = 0, minZoom = 0, maxZoom = 0;
        std::string text;
    } label;
};
// Triangles of the points, with a mask for each that says which of its edges are the outline's.
struct AreaFeature : MapTileFeature {
    std::vector<uint32_t> indices;
    std::vector<uint8_t> exteriorEdges;
};
struct BuildingFeature : AreaFeature {
    float height = 0, baseHeight = 0;  // parts of the tile's way from south to north
};
// One or more lines; their points follow one another.
struct LinearFeature : MapTileFeature {
    std::vector<uint32_t> lineStrips;  // the number of points of each
};
struct PointFeature : MapTileFeature {};
struct LabelFeature : MapTileFeature {
    static constexpr float kTileSide = 4000;  // what positions count by
    std::string name;
    int priority = 0, minZoom = 0, maxZoom = 0;
    int positionX = 0, positionY = 0;
};

// Who made the data that a tile shows.
struct CopyrightInfo {
    int year = 0;
    std::vector<std::string> providers;
};

// A piece of the map as it came from the server. It is filled on a thread of its own and never changes
// afterwards.
class MapTile {
public:
    explicit MapTile(TileCoord coord) : coord(coord) {}

    template <class Feature>
    void Add(Feature feature) {
        std::get<std::vector<Feature>>(_features).push_back(std::move(feature));
    }
    // Calls it with each feature of that class, in the order of the tile.
    template <class Feature, class Visit>
    void ForEach(MapLayer layer, FeatureKind kind, Visit visit) const {
        for (const Feature& feature : std::get<std::vector<Feature>>(_features))
            if (feature.layer == layer && (kind == kAnyKind || feature.kind == kind)) visit(feature);
    }
    template <class Feature>
    const std::vector<Feature>& All() const {
        return std::get<std::vector<Feature>>(_features);
    }

    // Where it lies on the flat map: the south-western corner, and the length of its edge.
    glm::dvec3 Origin() const;
    double Size() const;

    TileCoord coord;
    CopyrightInfo copyright;

private:
    std::tuple<std::vector<AreaFeature>, std::vector<BuildingFeature>, std::vector<LinearFeature>,
               std::vector<PointFeature>, std::vector<LabelFeature>>
        _features;
};
using MapTilePtr = std::shared_ptr<const MapTile>;

}  // namespace Corvane::Platform::Maps
