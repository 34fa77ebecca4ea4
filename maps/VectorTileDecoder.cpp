/*
 * Turns the bytes of one tile, and those of its labels, into a MapTile. The bytes are opened for
 * their coordinate, then a parser walks them once from front to back: header, styles, features,
 * changes. Features name a style by its index, so the styles must be read first; the provider's
 * rules then decide from the style's colours what an area or road is, or that it stays out.
 * Records carry no length of their own, so what isn't shown must still be read to the exact byte,
 * or everything after it is misread. A mistake that is noticed throws, and no tile is returned.
 */
#include <array>

#include "maps/ByteReader.h"
#include "maps/Mercator.h"
#include "maps/TileDecoder.h"
#include "protocol/world/LabelTile.pb.h"
#include "runtime/messages/Message.h"

namespace Corvane::Platform::Maps {

namespace {

using Proto::TEMP::LayerRule;

constexpr int32_t kMagic = 0x44524154;

// What the rules are matched against: areas by their fill, roads and lines by their strokes.
struct Style {
    std::optional<uint32_t> fill;
    std::vector<uint32_t> strokes;  // of the solid ones
};

// Holds a record until it has been read whole. The points are pairs of x and z, the edges one byte
// for each triangle.
struct FeatureRecord {
    std::vector<int16_t> points;
    std::vector<uint8_t> edges;
    uint64_t style = 0, priority = 0, height = 0, baseHeight = 0;
    int32_t attributes = 0;
};

// The number that the records of roads carry.
uint64_t PriorityNumber(int priority) {
    // A rule's priority is an index into this table: 1 stands for 32, 3 for 64 and 9 for 16. Index
    // 0 and whatever lies outside the table give the largest number, so they fit only a road that
    // carries just that.
    constexpr std::array<uint64_t, 10> kNumbers{UINT64_MAX, 32, 48, 64, 80, 96, 112, 128, 144, 16};
    return priority >= 0 && priority < int(kNumbers.size()) ? kNumbers[size_t(priority)] : UINT64_MAX;
}

// Reads a tile record by record. Much of what it holds is not shown, but has to be read past.
class VectorTileParser {
public:
    VectorTileParser(std::string_view bytes, const MapProvider& provider, MapTile& tile)
        : _reader(bytes), _provider(provider), _tile(tile) {}

    void Parse() {
        if (const auto magic = _reader.Read<int32_t>(); magic != kMagic)
            throw std::invalid_argument("corrupted tile data, bad magic. " + std::to_string(magic));
        // The tile names its own place, which must be the one asked for. This is checked before
        // anything is put into the tile.
        for (const int part : {_tile.coord.zoom, _tile.coord.x, _tile.coord.y})
            if (_reader.ReadVarInt() != uint64_t(part))
                throw std::invalid_argument("unexpected VectorTile returned, coordinate mismatch.");
        // Counted from 2000, so a byte of 26 gives 2026.
        const int year = _reader.Read<uint8_t>();
        ReadStrings();
        const auto providers = ReadStrings();
        if (!_provider.hide_attribution())
            _tile.copyright = {year + 2000, {providers.begin(), providers.end()}};
        for (size_t left = _reader.ReadCount(); left > 0; --left) _styles.push_back(ReadStyle());
        ReadStrings();
        for (size_t left = _reader.ReadCount(); left > 0; --left) ReadFeature();
        // Bit 0 tells that a whole feature follows, and bit 1 that a number comes after it. With
        // bit 0 clear there is only an id: 6 bytes if bit 1 is set, otherwise nothing.
        for (size_t left = _reader.ReadCount(); left > 0; --left) {
            const auto change = _reader.Read<uint8_t>();
            if (change & 1) {
                ReadFeature();
                if (change & 2) _reader.ReadVarInt();
            } else {
                SkipId(change);
            }
        }
    }

private:
    // --- What records are made of
    std::vector<std::string_view> ReadStrings() {
        std::vector<std::string_view> strings(_reader.ReadCount(2));
        for (auto& string : strings) string = _reader.ReadString();
        return strings;
    }
    void SkipVarInts() {
        for (size_t left = _reader.ReadCount(); left > 0; --left) _reader.ReadVarInt();
    }
    // Reads a count of points, then numbersEach numbers for each of them. A count of 3 with
    // numbersEach 2 gives 6 numbers from 12 bytes.
    std::vector<int16_t> ReadPoints(size_t numbersEach) {
        std::vector<int16_t> numbers(_reader.ReadCount(numbersEach * 2) * numbersEach);
        for (int16_t& number : numbers) number = _reader.Read<int16_t>();
        return numbers;
    }
    // Bit 0 goes before bit 1: with both set, the id takes 16 bytes and not 6.
    void SkipId(int32_t attributes) {
        if (attributes & 1)
            _reader.Bytes(16);
        else if (attributes & 2)
            _reader.Bytes(6);
    }
    // Reads past a stroke and adds its colour to solid, unless the stroke is dashed or the caller
    // passes null to drop it.
    void ReadStroke(std::vector<uint32_t>* solid) {
        const auto color = _reader.Read<uint32_t>();
        _reader.Read<uint8_t>();
        const size_t dashes = _reader.ReadCount(2);
        _reader.Bytes(dashes * 2 + 1);
        if (solid && dashes == 0) solid->push_back(color);
    }
    // The bits of the first byte tell which parts follow. The parts come in the order of these
    // checks, so the checks can't change places.
    Style ReadStyle() {
        Style style;
        const auto parts = _reader.Read<uint8_t>();
        if (parts & 0x01)
            for (size_t i = 0, count = _reader.ReadCount(4); i < count; ++i) {
                const auto color = _reader.Read<uint32_t>();
                if (i == 0) style.fill = color;
            }
        if (parts & 0x02)
            for (size_t left = _reader.ReadCount(7); left > 0; --left) ReadStroke(&style.strokes);
        if (parts & 0x04) _reader.Bytes(14);
        if (parts & 0x08) _reader.Bytes(4), ReadStroke(nullptr);
        if (parts & 0x10) ReadStroke(nullptr);
        return style;
    }
    void SkipLabelGroup() {
        const size_t count = _reader.ReadCount();
        for (size_t i = 0; i < count; ++i) {
            const auto parts = _reader.Read<uint8_t>();
            if (parts & 0x01) _reader.ReadString(), _reader.Bytes(1);
            if (parts & 0x02) _reader.ReadString();
            if (parts & 0x04) _reader.ReadVarInt(), _reader.ReadVarInt();
            if (parts & 0x10) _reader.ReadVarInt();
        }
        if (count > 1) _reader.Bytes(1);
    }
    // Rank, attributes, id and the list that end most records.
    int32_t ReadEnd() {
        // The two lowest bits of the attributes tell which id follows and are shifted out of the
        // result: 13 skips 16 bytes and returns 3.
        _reader.Bytes(1);
        const auto attributes = _reader.Read<int32_t>();
        SkipId(attributes);
        SkipVarInts();
        return attributes >> 2;
    }
    // Needs the points first, because they give the number of bytes to read: 12 numbers are 6
    // corners, so 2 triangles and 2 bytes. SetTriangles relies on the corners being a multiple of
    // 3.
    void ReadEdges(FeatureRecord& record, const char* mistake) {
        const size_t corners = record.points.size() / 2;
        if (corners % 3) throw std::invalid_argument(mistake + std::to_string(corners));
        const std::string_view edges = _reader.Bytes(corners / 3);
        record.edges.assign(edges.begin(), edges.end());
    }

    // --- Records
    void ReadFeature() {
        FeatureRecord record;
        switch (_reader.ReadVarInt()) {
            case 1:
                return SkipVarInts();
            case 2:
                record.points = ReadPoints(2);
                record.style = _reader.ReadVarInt();
                _reader.ReadVarInt();
                for (size_t left = _reader.ReadCount(); left > 0; --left) SkipLabelGroup();
                record.priority = _reader.ReadVarInt();
                record.attributes = ReadEnd();
                return AddRoad(record);
            case 3:
                record.points = ReadPoints(2);
                ReadEdges(record, "malformed triangle list in area, its number of corners is ");
                record.style = _reader.ReadVarInt();
                _reader.ReadVarInt();
                ReadEnd();
                return AddArea(record);
            case 4: {
                record.points = ReadPoints(2);
                // Solid points have three numbers each and are not kept. A building that has them
                // can't have a footprint too, so AddBuilding leaves it out.
                const auto solid = ReadPoints(3);
                SkipVarInts();
                ReadEdges(record, "Malformed footprint triangle list in building, its number of corners is ");
                if (!record.points.empty() && !solid.empty())
                    throw std::invalid_argument("malformed building has both 2D and 3D geometry.");
                record.height = _reader.ReadVarInt();
                record.baseHeight = _reader.ReadVarInt();
                _reader.ReadVarInt();
                _reader.ReadVarInt();
                ReadEnd();
                return AddBuilding(record);
            }
            case 5:
                record.points = ReadPoints(2);
                record.style = _reader.ReadVarInt();
                _reader.ReadVarInt();
                ReadEnd();
                return AddLines(record);
            case 6: {
                _reader.ReadVarInt();
                const auto size = _reader.Read<int32_t>();
                // Has to come before the cast: -1 would become the largest size_t, and adding 1
                // would make that 0.
                if (size < 0) throw std::invalid_argument("a picture of less than nothing");
                _reader.Bytes(size_t(size) + 1);
                return SkipVarInts();
            }
            case 7:
                return SkipPlace();
            case 8:
            case 11:
                ReadPoints(2);
                _reader.ReadVarInt();
                _reader.ReadVarInt();
                for (size_t left = _reader.ReadCount(); left > 0; --left) SkipLabelGroup();
                _reader.Bytes(1);
                ReadEnd();
                return;
            case 9:
                ReadPoints(1);
                _reader.ReadVarInt();
                _reader.ReadVarInt();
                _reader.Bytes(4);
                return SkipVarInts();
            // Without knowing the kind there is no telling where the next record begins, so the
            // whole tile is given up.
            default:
                throw std::invalid_argument("unknown feature type detected in VectorTile");
        }
    }
    void SkipPlace() {
        for (size_t left = _reader.ReadCount(5); left > 0; --left) {
            _reader.Bytes(4);
            const auto flags = _reader.Read<uint8_t>();
            if (flags & 1) _reader.ReadVarInt();
            if (flags & 2) {
                _reader.Bytes(4);
                for (int i = 0; i < 3; ++i) _reader.ReadVarInt();
            }
        }
        _reader.ReadVarInt();
        _reader.ReadVarInt();
        SkipLabelGroup();
        SkipLabelGroup();
        _reader.Bytes(_reader.ReadCount());
        _reader.Bytes(3);
        const auto attributes = _reader.Read<int32_t>();
        SkipId(attributes);
        for (const int string : {0x20, 0x40, 0x80})
            if (attributes & string) _reader.ReadString();
        SkipVarInts();
    }

    // --- What they are, by the provider's rules
    static bool Matches(const LayerRule& rule, std::span<const uint32_t> colors) {
        if (rule.fill_colors().empty()) return true;
        // Only the bits in the mask are compared, and one colour that fits is enough. With
        // 0xFF00FF00 wanted and a mask of 0x0000FF00, the colour 0x8012FF34 fits, since it differs
        // only outside the mask.
        for (const auto& wanted : rule.fill_colors())
            for (const uint32_t color : colors)
                if (((color ^ wanted.color_argb()) & wanted.color_mask_argb()) == 0) return true;
        return false;
    }
    template <class Test>
    const LayerRule* FindRule(LayerRule::GmmLayerType type, std::span<const uint32_t> colors,
                              Test test) const {
        if (!_provider.has_gmm_settings()) throw std::logic_error("the provider has no rules");
        // The first rule that fits wins, so their order in the settings counts. The result points
        // into those settings.
        for (const LayerRule& rule : _provider.gmm_settings().layer_rules())
            if (rule.type() == type && Matches(rule, colors) && test(rule)) return &rule;
        return nullptr;
    }
    static constexpr auto kAlways = [](const LayerRule&) { return true; };

    template <class Feature>
    static void SetTriangles(FeatureRecord& record, Feature& feature) {
        feature.points = Points(record.points);
        // Turns each triangle round: corners 0, 1, 2 become 0, 2, 1, and 3, 4, 5 become 3, 5, 4.
        for (uint32_t i = 0; i < feature.points.size(); i += 3)
            for (const uint32_t corner : {i, i + 2, i + 1}) feature.indices.push_back(corner);
        feature.exteriorEdges = std::move(record.edges);
    }
    // Scales 4096 to 1, so 2048 becomes 0.5. The second number goes to z, and y stays 0.
    static std::vector<glm::vec3> Points(std::span<const int16_t> numbers) {
        std::vector<glm::vec3> points;
        for (size_t i = 0; i + 1 < numbers.size(); i += 2)
            points.emplace_back(float(numbers[i]) / 4096, 0, float(numbers[i + 1]) / 4096);
        return points;
    }

    void AddArea(FeatureRecord& record) {
        // A style number past the end of the list costs only this area, not the tile.
        if (record.style >= _styles.size() || record.points.empty()) return;
        const uint32_t color = _styles[record.style].fill.value_or(0);
        const LayerRule* rule = FindRule(LayerRule::AREA, {&color, 1}, kAlways);
        // The search has ended with the first rule that fits, so a rule with an undefined layer
        // hides the areas it matches.
        if (!rule || rule->layer() == Proto::TEMP::LAYER_UNDEFINED) return;
        AreaFeature area{{FeatureKind(rule->kind()), MapLayer(rule->layer())}};
        SetTriangles(record, area);
        _tile.Add(std::move(area));
    }
    void AddBuilding(FeatureRecord& record) {
        if (record.points.empty()) return;
        BuildingFeature building{{{FeatureKind::COMMERCIAL, MapLayer::BUILDINGS}}};
        SetTriangles(record, building);
        // The share of a tile that a metre takes depends on the zoom and, through the latitude, on
        // the row.
        building.height = MetersToTilePercent(_tile.coord.zoom, _tile.coord.y, double(record.height));
        building.baseHeight = MetersToTilePercent(_tile.coord.zoom, _tile.coord.y, double(record.baseHeight));
        _tile.Add(std::move(building));
    }
    void AddRoad(const FeatureRecord& record) {
        if (record.style >= _styles.size() || record.points.empty()) return;
        const LayerRule* rule =
            FindRule(LayerRule::ROAD, _styles[record.style].strokes, [&](const LayerRule& rule) {
                // A rule without priorities takes any road of its colours, and its attribute bits
                // are not looked at.
                if (rule.road_priority().empty()) return true;
                const uint32_t bits = rule.road_attribute_bitfield();
                return std::ranges::any_of(rule.road_priority(), [&](int priority) {
                    // If the rule has attribute bits, the road must share at least one of them; a
                    // bitfield of 0 asks for nothing.
                    return PriorityNumber(priority) == record.priority &&
                           (!bits || bits & uint32_t(record.attributes));
                });
            });
        if (!rule || rule->kind() == Proto::TEMP::KIND_UNDEFINED) return;
        LinearFeature road{{FeatureKind(rule->kind()), MapLayer::ROADS, Points(record.points)}};
        road.lineStrips = {uint32_t(road.points.size())};
        _tile.Add(std::move(road));
    }
    // Pieces of two ends each; those that meet become one line.
    void AddLines(const FeatureRecord& record) {
        // A piece is two ends of two numbers each. This comes before the check of the style, so a
        // broken list is refused even where nothing would be shown.
        if (record.points.size() % 4) throw std::invalid_argument("a piece of a line without its end");
        if (record.style >= _styles.size() || record.points.empty()) return;
        const LayerRule* rule = FindRule(LayerRule::ROAD, _styles[record.style].strokes, kAlways);
        if (!rule || rule->kind() == Proto::TEMP::KIND_UNDEFINED) return;
        LinearFeature lines{{FeatureKind(rule->kind()), MapLayer(rule->layer())}};
        const auto ends = Points(record.points);
        for (size_t i = 0; i < ends.size(); i += 2) {
            // A new strip begins where a piece doesn't start at the end of the one before. Pieces
            // A-B, B-C and D-E give the points A, B, C, D, E and the strips 3 and 2. Equal numbers
            // in the tile give equal floats, so the comparison can be exact.
            if (i == 0 || ends[i] != ends[i - 1]) {
                lines.lineStrips.push_back(1);
                lines.points.push_back(ends[i]);
            }
            ++lines.lineStrips.back();
            lines.points.push_back(ends[i + 1]);
        }
        _tile.Add(std::move(lines));
    }

    ByteReader _reader;
    const MapProvider& _provider;
    MapTile& _tile;
    std::vector<Style> _styles;
};

void AddLabels(std::string_view bytes, std::string_view language, MapTile& tile) {
    const auto labels = Orvex::ParseMessage<Proto::TEMP::LabelTile>(bytes);
    if (!labels) throw std::invalid_argument("not the labels of a tile");
    for (const auto& given : labels->labels()) {
        const auto& content = given.content();
        LabelFeature label{{FeatureKind(content.feature_kind()), MapLayer(content.layer())}};
        label.name = LocalName(content.localizations(), language);
        label.priority = given.priority();
        label.minZoom = given.geometry().min_zoom();
        label.maxZoom = given.geometry().max_zoom();
        label.positionX = given.geometry().point().pixel_x();
        label.positionY = given.geometry().point().pixel_y();
        // Labels that end up with an empty name are left out.
        if (!label.name.empty()) tile.Add(std::move(label));
    }
}

}  // namespace

MapTilePtr DecodeVectorTile(const TileSecrets& secrets, const MapProvider& provider, const TileData& data,
                            std::string_view language) {
    const auto tile = std::make_shared<MapTile>(data.coord);
    // Parse has to run in this same statement: the parser gets only a view, and the opened bytes
    // are a temporary that is gone when the statement ends.
    VectorTileParser(OpenContainer(secrets, data.coord, data.tile), provider, *tile).Parse();
    if (!data.labels.empty()) AddLabels(OpenContainer(secrets, data.coord, data.labels), language, *tile);
    return tile;
}

}  // namespace Corvane::Platform::Maps
