/*
 * Turns the bytes of one bundle tile into a MapTile. The message is parsed on an arena, its
 * coordinates are compared with those asked for, and each feature becomes points, lines, a
 * building or an area according to its geometry; a named point also yields a label. A failed check
 * raises an exception, so one bad feature costs the whole tile, and MapTiles::Load, which catches
 * it, tries again later.
 */
#include "maps/Mercator.h"
#include "maps/TileDecoder.h"
#include "protocol/world/Tile.pb.h"
#include "runtime/messages/Message.h"

namespace Corvane::Platform::Maps {

namespace {

// The low 16 bits are x and the high ones z, in steps of 1/4096 of a tile: 0x08001000 gives x = 1
// and z = 0.5. Points are appended, so that several lines can share one list.
template <class Coords>
void AddPoints(const Coords& coords, std::vector<glm::vec3>& points) {
    points.reserve(points.size() + size_t(coords.size()));
    for (const uint32_t packed : coords)
        points.emplace_back(float(packed & 0xFFFF) / 4096, 0, float(packed >> 16) / 4096);
}

// Expects a feature that has no points yet, as the corners are counted from 0 over the whole list.
template <class Feature>
void Fill(const Proto::TriangleList& triangles, Feature& feature) {
    AddPoints(triangles.coords(), feature.points);
    if (feature.points.size() % 3) throw std::invalid_argument("a triangle without its third corner");
    feature.indices.reserve(feature.points.size());
    // The second and third corners change places, which turns each triangle the other way round:
    // six points give 0, 2, 1, 3, 5, 4.
    for (uint32_t i = 0; i < feature.points.size(); i += 3)
        for (const uint32_t corner : {i, i + 2, i + 1}) feature.indices.push_back(corner);
    feature.exteriorEdges.assign(triangles.exterior_edges().begin(), triangles.exterior_edges().end());
}

// Names stand at the first point of what they name.
LabelFeature LabelOf(const PointFeature& point) {
    LabelFeature label{point};
    label.name = point.label.text;
    label.priority = point.label.priority;
    label.minZoom = point.label.minZoom;
    label.maxZoom = point.label.maxZoom;
    // Needs at least one point, which the caller checks. The fraction is cut off; x = 0.5 becomes
    // 2000.
    label.positionX = int(point.points[0].x * LabelFeature::kTileSide);
    label.positionY = int(point.points[0].z * LabelFeature::kTileSide);
    return label;
}

}  // namespace

MapTilePtr DecodeBundleTile(const TileData& data, std::string_view language) {
    // There are many, and nobody writes them back: what they hold beyond the schema may stay.
    google::protobuf::Arena arena;
    auto* message = google::protobuf::Arena::CreateMessage<Proto::MapTile>(&arena);
    // The second parser runs only when the first one fails, and the tile is rejected when both do.
    if (!message->ParseFromArray(data.tile.data(), int(data.tile.size())) &&
        !Orvex::ParseMessage(data.tile, *message))
        throw std::invalid_argument("not a tile");
    const auto tile = std::make_shared<MapTile>(data.coord);
    if (TileCoord(message->zoom(), message->x(), message->y()) != data.coord)
        throw std::invalid_argument("another tile than was asked for");
    for (const Proto::Layer& layer : message->layers()) {
        if (EnumName(MapLayer(layer.layer_kind())).empty()) throw std::out_of_range("layerKind");
        for (const Proto::Feature& given : layer.features()) {
            MapTileFeature common{FeatureKind(given.feature_kind()), MapLayer(layer.layer_kind())};
            if (EnumName(common.kind).empty()) throw std::out_of_range("featureKind");
            if (given.has_label())
                common.label = {given.label().priority(), given.label().min_zoom(), given.label().max_zoom(),
                                LocalName(given.label().localizations(), language)};
            const Proto::Geometry& geometry = given.geometry();
            if (geometry.has_points()) {
                PointFeature points{common};
                AddPoints(geometry.points().coords(), points.points);
                // The label copies from the points, so it has to be made before they are moved
                // into the tile.
                if (!common.label.text.empty() && !points.points.empty()) tile->Add(LabelOf(points));
                tile->Add(std::move(points));
            } else if (geometry.has_polylines()) {
                LinearFeature lines{common};
                for (const auto& line : geometry.polylines().polylines()) {
                    AddPoints(line.coords(), lines.points);
                    // Keeps the lines apart in the shared list: lines of 3 and 2 points leave five
                    // points and the strips 3, 2.
                    lines.lineStrips.push_back(uint32_t(line.coords_size()));
                }
                tile->Add(std::move(lines));
            } else if (!geometry.has_triangles()) {
                throw std::out_of_range("Feature being parsed needs some Geometry");
            } else if (given.has_building_metadata() || common.layer == MapLayer::BUILDINGS) {
                BuildingFeature building{{common}};
                Fill(geometry.triangles(), building);
                // A feature of the BUILDINGS layer may lack metadata; protobuf then hands out the
                // default message, not a null.
                building.height = MetersToTilePercent(data.coord.zoom, data.coord.y,
                                                      given.building_metadata().height_meters());
                tile->Add(std::move(building));
            } else {
                AreaFeature area{common};
                Fill(geometry.triangles(), area);
                tile->Add(std::move(area));
            }
        }
    }
    return tile;
}

}  // namespace Corvane::Platform::Maps
