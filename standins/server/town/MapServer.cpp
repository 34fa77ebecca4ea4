/*
 * Answers map requests inside the program by drawing each tile from the generated town at the
 * moment it is asked for. A url is first looked up in a table of names computed around the places
 * of interest. The tile found there is then drawn, serialized and closed into a container, on a
 * worker thread or at once, while the caller waits frame by frame. Coarse levels go out as single
 * tiles with separate labels, fine ones as bundles that carry names among their features. The
 * settings handed to clients must agree with the table on epoch, levels and query format, or no
 * url would match.
 */
#include "standins/server/town/MapServer.h"

#include "engine/core/FrameLoop.h"
#include "maps/ByteReader.h"
#include "maps/Mercator.h"
#include "protocol/world/GmmTile.pb.h"
#include "protocol/world/LabelTile.pb.h"
#include "protocol/world/Tile.pb.h"
#include "standins/server/town/TownTile.h"

namespace Orvex::StandIns {

using namespace Corvane::Platform::Maps;
namespace Old = Proto::TEMP;

namespace {

constexpr const char* kAddress = "https://tiles.orvex.invalid/";
// Levels 8 to 14 are served as single tiles, 15 to 17 in bundles. A bundle is addressed one zoom
// above its tiles, so level 15 is asked for by a tile of zoom 14.
constexpr int kEpoch = 3, kFinest = 17, kFirstBundled = 15, kCoarsest = 8, kBundleOffset = 1;

// Older tiles tell only colours; the rules in the settings say what they mean.
struct Paint {
    FeatureKind kind;
    MapLayer layer;
    uint32_t color;
};
// The position in these tables is the style number that a vector tile writes, with the strokes
// counted on after the fills. Settings() sends the same colours, so both sides stay in step as
// long as they read from here.
constexpr Paint kFills[] = {{FeatureKind::RIVER, MapLayer::WATER, 0xFF6EBDD9},
                            {FeatureKind::WOOD, MapLayer::LANDUSE, 0xFF7DB575},
                            {FeatureKind::PARK, MapLayer::LANDUSE, 0xFFB3D685},
                            {FeatureKind::URBAN_AREA, MapLayer::LANDUSE, 0xFFDCC9B4}};
constexpr Paint kStrokes[] = {{FeatureKind::MINOR_ROAD, MapLayer::ROADS, 0xFFFFFFFF},
                              {FeatureKind::MAJOR_ROAD, MapLayer::ROADS, 0xFFFFF0CC},
                              {FeatureKind::HIGHWAY, MapLayer::ROADS, 0xFFFFDD94}};

// Gives the index within one table only; callers add the offset of the strokes themselves. A kind
// that isn't listed gives nullopt.
template <size_t N>
std::optional<size_t> StyleOf(const Paint (&paints)[N], FeatureKind kind) {
    const auto found = std::ranges::find(paints, kind, &Paint::kind);
    return found == std::end(paints) ? std::nullopt : std::optional(size_t(found - paints));
}

// Takes fractions of a tile and puts x into the low and y into the high 16 bits: (0.5, 0.25)
// becomes 2048 | 1024 << 16 = 67110912. Without the clamp, a negative coordinate would not survive
// the unsigned conversion.
uint32_t Pack(const Town::Point& point) {
    const auto units = glm::clamp(glm::round(point * 4096.0), 0.0, 4096.0);
    return uint32_t(units.x) | uint32_t(units.y) << 16;
}

void Write(const TileCoord& coord, Proto::MapTile& tile) {
    const TownTile town(coord);
    tile.set_zoom(coord.zoom);
    tile.set_x(coord.x);
    tile.set_y(coord.y);
    // Finds the layer of a kind or adds it at first use, so a tile has at most one layer per kind
    // and none that is empty.
    const auto layerOf = [&](MapLayer kind) -> Proto::Layer& {
        for (auto& layer : *tile.mutable_layers())
            if (int(layer.layer_kind()) == int(kind)) return layer;
        auto& layer = *tile.add_layers();
        layer.set_layer_kind(Proto::LayerKind(kind));
        return layer;
    };
    for (const TownTile::Area& area : town.areas) {
        auto& feature = *layerOf(area.layer).add_features();
        feature.set_feature_kind(Proto::FeatureKind(area.kind));
        // A height of zero leaves the metadata unset, rather than telling of a building without
        // height.
        if (area.heightM) feature.mutable_building_metadata()->set_height_meters(area.heightM);
        for (const Town::Point& corner : area.triangles)
            feature.mutable_geometry()->mutable_triangles()->add_coords(Pack(corner));
    }
    for (const TownTile::Line& line : town.lines) {
        auto& feature = *layerOf(MapLayer::ROADS).add_features();
        feature.set_feature_kind(Proto::FeatureKind(line.kind));
        auto& coords = *feature.mutable_geometry()->mutable_polylines()->add_polylines();
        for (const Town::Point& point : line.points) coords.add_coords(Pack(point));
    }
    for (const TownTile::Name& name : town.names) {
        auto& feature = *layerOf(MapLayer::PLACES).add_features();
        feature.set_feature_kind(Proto::FeatureKind(FeatureKind::TOWN));
        feature.mutable_geometry()->mutable_points()->add_coords(Pack(name.at));
        feature.mutable_label()->set_priority(name.size);
        feature.mutable_label()->add_localizations()->set_name(name.text);
    }
}

// Unlike Pack, this keeps points outside of the tile where they are: -0.25 becomes -1024. An
// int16_t reaches just under 8 tile widths, so points must stay within that.
void WritePoints(ByteWriter& to, std::span<const Town::Point> points) {
    to.WriteVarInt(points.size());
    for (const Town::Point& point : points)
        for (int axis = 0; axis < 2; ++axis) to.Write(int16_t(std::lround(point[axis] * 4096)));
}

// The format has no field names, so the order and width of each write is the format itself. Counts
// come before their items and must match the loops that follow.
std::string WriteVectorTile(const TileCoord& coord, const TownTile& town) {
    std::string bytes;
    ByteWriter to{bytes};
    to.Write(int32_t(0x44524154));
    for (const int part : {coord.zoom, coord.x, coord.y}) to.WriteVarInt(uint64_t(part));
    to.Write(uint8_t(26));
    to.WriteVarInt(0);
    to.WriteVarInt(1);
    to.WriteString("Orvex");
    to.WriteVarInt(std::size(kFills) + std::size(kStrokes));
    for (const Paint& fill : kFills) {
        to.Write(uint8_t(1));
        to.WriteVarInt(1);
        to.Write(fill.color);
    }
    for (const Paint& stroke : kStrokes) {
        to.Write(uint8_t(2));
        to.WriteVarInt(1);
        to.Write(stroke.color);
        to.Write(uint8_t(4));
        to.WriteVarInt(0);
        to.Write(uint8_t(0));
    }
    to.WriteVarInt(0);
    // Areas and lines share one count, so neither loop may skip an entry.
    to.WriteVarInt(town.areas.size() + town.lines.size());
    const auto end = [&] {  // rank, attributes and providers
        to.Write(uint8_t(0));
        to.Write(int32_t(0));
        to.WriteVarInt(0);
    };
    for (const TownTile::Area& area : town.areas) {
        to.WriteVarInt(3);
        WritePoints(to, area.triangles);
        // Adds one byte for each triangle, so 6 points give 2 bytes. It goes straight into the
        // string that the writer fills, which relies on all earlier writes having arrived there.
        bytes.append(area.triangles.size() / 3, 7);
        // An area without a fill of its own gets a number far beyond the style table instead of
        // borrowing another's colour.
        to.WriteVarInt(StyleOf(kFills, area.kind).value_or(UINT32_MAX));
        to.WriteVarInt(0);
        end();
    }
    for (const TownTile::Line& line : town.lines) {
        to.WriteVarInt(2);
        WritePoints(to, line.points);
        // Strokes follow the 4 fills, so MAJOR_ROAD, at index 1, is style 5. A kind without a
        // stroke falls back to style 4, the minor road.
        to.WriteVarInt(std::size(kFills) + StyleOf(kStrokes, line.kind).value_or(0));
        to.WriteVarInt(0);
        to.WriteVarInt(0);
        to.WriteVarInt(64);
        end();
    }
    to.WriteVarInt(0);
    return bytes;
}

Old::LabelTile Labels(const TownTile& town) {
    Old::LabelTile labels;
    for (const TownTile::Name& name : town.names) {
        auto& label = *labels.add_labels();
        label.set_priority(name.size);
        // Ends at 14, because from level 15 on the names come within the bundles.
        label.mutable_geometry()->set_max_zoom(kFirstBundled - 1);
        // Labels count 4000 units to a tile, not the 4096 of the geometry, so a name in the middle
        // is at 2000.
        label.mutable_geometry()->mutable_point()->set_pixel_x(int(name.at.x * 4000));
        label.mutable_geometry()->mutable_point()->set_pixel_y(int(name.at.y * 4000));
        label.mutable_content()->set_layer(Old::LAYER_PLACES);
        label.mutable_content()->set_feature_kind(Old::KIND_TOWN);
        label.mutable_content()->add_localizations()->set_name(name.text);
    }
    return labels;
}

}  // namespace

Old::MapCompositionRoot MapServer::Settings() {
    Old::MapCompositionRoot settings;
    // Streets must come first: the code below reaches the two providers by index 0 and 1. Each
    // area finds its provider by the shared name.
    for (const auto& [name, from, to] :
         {std::tuple{"streets", kFirstBundled, kFinest}, {"land", kCoarsest, kFirstBundled - 1}}) {
        auto& area = *settings.add_map_area();
        area.set_description(name);
        area.set_map_provider(name);
        area.set_epoch(kEpoch);
        auto& bounds = *area.add_bounding_rect();
        bounds.set_north(90), bounds.set_south(-90), bounds.set_east(180), bounds.set_west(-180);
        auto& provider = *settings.add_map_provider();
        provider.set_name(name);
        provider.set_base_url(kAddress);
        // Find() builds its urls with the same format and epoch; a change here needs the same
        // change there.
        provider.set_query_format("?v=%d&t=%s");
        provider.set_min_tile_level(from);
        provider.set_max_tile_level(to);
    }
    auto& streets = *settings.mutable_map_provider(0);
    streets.set_map_type(MapProvider::CORVANE_BUNDLE);
    auto& range = *streets.add_bundle_zoom_range();
    range.set_min_zoom(kFirstBundled);
    range.set_max_zoom(kFinest);
    range.set_request_zoom_offset(kBundleOffset);
    auto& land = *settings.mutable_map_provider(1);
    land.set_map_type(MapProvider::OSM);
    // Ties a colour back to its layer and kind. The mask has all bits set, so no part of the
    // colour is left out.
    const auto addRule = [&](Old::LayerRule::GmmLayerType type, const Paint& paint) {
        auto& rule = *land.mutable_gmm_settings()->add_layer_rules();
        rule.set_type(type);
        rule.add_fill_colors()->set_color_argb(paint.color);
        rule.mutable_fill_colors(0)->set_color_mask_argb(UINT32_MAX);
        rule.set_layer(Old::MapLayer(paint.layer));
        rule.set_kind(Old::FeatureKind(paint.kind));
    };
    for (const Paint& fill : kFills) addRule(Old::LayerRule::AREA, fill);
    for (const Paint& stroke : kStrokes) addRule(Old::LayerRule::ROAD, stroke);
    return settings;
}

MapServer::MapServer(const std::filesystem::path& content, std::function<Places()> places, bool atOnce)
    : _secrets(TileSecrets::Load(content)), _places(std::move(places)), _atOnce(atOnce) {}

// A miss rebuilds the whole table, but only if the places have changed since the last time;
// otherwise the same names would come out again. It changes _names and _known without a lock, so
// calls must not overlap.
std::optional<MapServer::Asked> MapServer::Find(const std::string& url) {
    const auto known = _names.find(url);
    if (known != _names.end()) return known->second;
    Places places = _places();
    if (places == _known) return {};
    _known = std::move(places);
    // Names around former places go away here. Requests already under way hold their own copy of
    // the entry and don't notice.
    _names.clear();
    const auto add = [&](const TileCoord& tile, std::optional<int> level) {
        const std::string name = TileName(_secrets, tile, kEpoch, level);
        _names[kAddress + FormatPrintf("?v=%d&t=%s", kEpoch, name)] = {tile, level};
    };
    // Adds 25 by 25 tiles, 625 names, for one level. Over the 10 levels that makes 6250 for a
    // place, which is why close places are not repeated.
    const auto addAround = [&](const LatLng& place, int level) {
        constexpr int kReach = 12;
        // The table holds the tile that addresses the bundle: level 16 is listed under zoom 15,
        // while the level itself is kept to tell what to put inside.
        const int zoom = level < kFirstBundled ? level : level - kBundleOffset;
        const auto x = int64_t(WebMercator::FromLongitude(place.Longitude, zoom)),
                   y = int64_t(WebMercator::FromLatitude(place.Latitude, zoom));
        for (int64_t column = x - kReach; column <= x + kReach; ++column)
            for (int64_t row = y - kReach; row <= y + kReach; ++row)
                add(TileCoord(zoom, column, row),
                    level < kFirstBundled ? std::nullopt : std::optional(level));
    };
    // Adds up both differences in degrees: 0.004 and 0.005 are beside each other, 0.006 and 0.005
    // are not. At zoom 16, the finest used here, 0.01 degrees of longitude is less than two
    // columns, well within the reach of 12.
    const auto isBeside = [](const LatLng& one, const LatLng& other) {
        return std::abs(one.Latitude - other.Latitude) + std::abs(one.Longitude - other.Longitude) < 0.01;
    };
    for (auto place = _known.begin(); place != _known.end(); ++place)
        if (std::none_of(_known.begin(), place, [&](const LatLng& one) { return isBeside(one, *place); }))
            for (int level = kCoarsest; level <= kFinest; ++level) addAround(*place, level);
    const auto found = _names.find(url);
    return found == _names.end() ? std::nullopt : std::optional(found->second);
}

// Reads only the request and the constant secrets, not the table, so it can run on a worker while
// Find() rebuilds the names.
std::string MapServer::Answer(const Asked& asked) const {
    const TileCoord& tile = asked.tile;
    if (!asked.level) {
        const TownTile town(tile);
        Old::MapTileDataProto answer;
        answer.mutable_map_tile()->set_zoom_level(tile.zoom);
        answer.mutable_map_tile()->set_tile_index_x(tile.x);
        answer.mutable_map_tile()->set_tile_index_y(tile.y);
        answer.mutable_map_tile()->set_pertile_epoch(kEpoch);
        answer.set_tile_data(CloseContainer(_secrets, tile, kEpoch, tile.x, WriteVectorTile(tile, town)));
        const std::string labels = Labels(town).SerializeAsString();
        // A tile without towns serializes to an empty string, and its label data then stays unset.
        if (!labels.empty()) answer.set_label_data(CloseContainer(_secrets, tile, kEpoch, tile.y, labels));
        return answer.SerializeAsString();
    }
    Proto::MapTileBundle bundle;
    bundle.set_epoch(kEpoch);
    bundle.set_tile_zoom(*asked.level);
    // With an offset of 1 the side is 2, so a bundle holds 4 tiles. Tile (100, 50) of zoom 14
    // holds columns 200 and 201 and rows 100 and 101 of level 15.
    const int side = 1 << (*asked.level - tile.zoom);
    for (int x = 0; x < side; ++x)
        for (int y = 0; y < side; ++y)
            Write(TileCoord(*asked.level, tile.x * side + x, tile.y * side + y), *bundle.add_tiles());
    Proto::TiledBlob blob;
    blob.set_zoom(tile.zoom);
    blob.set_x(tile.x);
    blob.set_y(tile.y);
    blob.set_epoch(kEpoch);
    blob.set_encoded_data(CloseContainer(_secrets, tile, kEpoch, tile.x, bundle.SerializeAsString()));
    return blob.SerializeAsString();
}

Engine::Task<NetworkResponse> MapServer::RequestAsync(std::string url) {
    struct Job {
        std::atomic<bool> done = false;
        std::string bytes;
    };
    // Being unreachable and asking for an unknown name look the same to the caller: both give a
    // default response. The lookup stays on the calling side, before any thread starts.
    const auto asked = reachable ? Find(url) : std::nullopt;
    if (!asked) co_return NetworkResponse{};
    // Shared with the worker, so the result still has a place to go if the waiting coroutine is
    // destroyed first.
    const auto job = std::make_shared<Job>();
    const auto work = [this, job, asked = *asked] {
        job->bytes = Answer(asked);
        // Must come after the bytes are stored: the waiting side reads them as soon as it sees the
        // flag.
        job->done = true;
    };
    // Done at once, the flag is already set when the loop below is reached, so not a single frame
    // passes.
    if (_atOnce)
        work();
    else
        _threads.Run(work);
    while (!job->done) co_await Engine::NextFrame();
    co_return NetworkResponse{true, std::move(job->bytes)};
}

}  // namespace Orvex::StandIns
