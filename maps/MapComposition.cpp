/*
 * Decides which provider serves a tile. The constructor copies providers and areas out of the
 * settings, joins each provider with the rules it names and blanks one that fails its check, while
 * a name used twice makes it throw. Find then walks the areas in their given order and returns the
 * first match. Sources compare by content, so MapTiles can keep its tiles when new settings say
 * the same.
 */
#include "maps/MapComposition.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "maps/Logging.h"
#include "maps/Mercator.h"
#include "maps/TileContainer.h"
#include "runtime/messages/Message.h"

namespace Corvane::Platform::Maps {

static constexpr int kFinestLevel = 22;

static bool IsBlank(const MapProvider& provider) {
    return provider.map_type() == MapProvider::UNSET || provider.map_type() == MapProvider::BLANK;
}

static void Check(const MapProvider& provider) {
    if (!IsBlank(provider)) FormatPrintf(provider.query_format(), 0, "");  // throws when it can't be filled
    if (provider.map_type() == MapProvider::GMM)
        throw std::invalid_argument("The 'GMM' map tile provider is no longer supported!");
    // Ranges are cut to levels 0 to 30, which bounds the loop whatever the settings say. Ranges 3
    // to 5 and 5 to 8 both bring level 5, and the second insertion raises the failure.
    std::set<int> levels;
    for (const auto& range : provider.bundle_zoom_range())
        for (int level = std::max(range.min_zoom(), 0); level <= std::min(range.max_zoom(), 30); ++level)
            if (!levels.insert(level).second)
                throw std::invalid_argument(
                    Engine::Format("Found overlapping zoom level {0} for range [{1}, {2}]", level,
                                   range.min_zoom(), range.max_zoom()));
}

MapComposition::MapComposition(const Proto::TEMP::MapCompositionRoot& settings) {
    // Points into the settings, so it is good only during this constructor; the providers get
    // copies.
    std::map<std::string, const Proto::TEMP::GmmSettings*> rules;
    for (const auto& named : settings.named_map_settings())
        if (!rules.emplace(named.name(), &named.gmm_settings()).second)
            throw std::invalid_argument("Two map settings are called " + named.name());
    for (const MapProvider& given : settings.map_provider()) {
        const auto provider = std::make_shared<MapProvider>(given);
        if (!given.settings_name().empty()) {
            const auto known = rules.find(given.settings_name());
            if (known != rules.end()) {
                *provider->mutable_gmm_settings() = *known->second;
            } else {
                // An unknown name does not blank the provider: it stays in use without settings.
                LogError(Engine::Format("Cannot find settings with name: {0} for provider: {1}",
                                        given.settings_name(), given.name()));
                provider->clear_settings();
            }
        }
        // What it would serve stays blank, all else is there.
        bool isSound = false;
        Engine::Log::Guard("The map of " + given.name(), [&] {
            Check(*provider);
            isSound = true;
        });
        // The provider keeps its name and levels, so Find still stops at it and returns no source,
        // instead of going on to a later area.
        if (!isSound) provider->set_map_type(MapProvider::BLANK);
        if (!_providers.emplace(given.name(), provider).second)
            throw std::invalid_argument("Two map providers are called " + given.name());
        // Blank providers count here too. Levels 3 to 10 and 8 to 25 together give 3 to 22.
        _minLevel = std::min(_minLevel, std::clamp(given.min_tile_level(), 0, kFinestLevel));
        _maxLevel = std::max(_maxLevel, std::clamp(given.max_tile_level(), 0, kFinestLevel));
    }
    _areas.assign(settings.map_area().begin(), settings.map_area().end());
}

// Each reading of the settings makes new provider objects, so different pointers are compared by
// their messages. Two empty sources share the null pointer and are equal.
bool MapComposition::Source::operator==(const Source& other) const {
    if (provider == other.provider) return epoch == other.epoch;
    return provider && other.provider && epoch == other.epoch &&
           Orvex::MessageEqual()(*provider, *other.provider);
}

// An area without a readable minimum passes, and so does a caller that names no version.
static bool IsAreaClientVersionValid(const MapArea& area, const std::optional<Orvex::Version>& client) {
    const auto least = Orvex::Version::Parse(area.minimum_client_version());
    return !least || !client || *client >= *least;
}

MapComposition::Source MapComposition::Find(const TileCoord& tile,
                                            const std::optional<Orvex::Version>& client) const {
    // The tile's centre decides, so a tile across a border belongs to the side where its middle
    // lies.
    const double latitude = WebMercator::ToLatitude(tile.y + 0.5, tile.zoom),
                 longitude = WebMercator::ToLongitude(tile.x + 0.5, tile.zoom);
    for (const MapArea& area : _areas) {
        if (!IsAreaClientVersionValid(area, client)) continue;
        for (const auto& bounds : area.bounding_rect()) {
            if (latitude < bounds.south() || latitude > bounds.north() || longitude < bounds.west() ||
                longitude > bounds.east())
                continue;
            const auto found = _providers.find(area.map_provider());
            // An unknown provider or a level out of its range lets the search go on.
            if (found == _providers.end()) continue;
            const MapProvider& provider = *found->second;
            if (tile.zoom < provider.min_tile_level() || tile.zoom > provider.max_tile_level()) continue;
            return IsBlank(provider) ? Source() : Source{found->second, area.epoch()};
        }
    }
    return {};
}

// The first range that holds the level counts. With an offset of 2, a tile of level 10 is in a
// bundle of level 8.
std::optional<int> BundleZoomOffset(const MapProvider& provider, int level) {
    for (const auto& range : provider.bundle_zoom_range())
        if (level >= range.min_zoom() && level <= range.max_zoom())
            return std::clamp(range.request_zoom_offset(), 0, 30);
    return std::nullopt;
}

}  // namespace Corvane::Platform::Maps
