#include "maps/MapTiles.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "maps/Logging.h"
#include "maps/TileDecoder.h"
#include "maps/TileSource.h"
#include "platform/plugin/MimeoPlugin.h"
#include "runtime/scheduler/Scheduler.h"

namespace Corvane::Platform::Maps {

using Engine::Task;

void MapTiles::OnCreate() {
    Scope().Get<Mimeo::MimeoPlugin>().SettingsManager.ListenTo<Proto::TEMP::MapCompositionRoot>(
        *this, &MapTiles::UseSettings);
}

// Tiles that another provider now serves, or the same anew, are fetched again.
void MapTiles::UseSettings(const Proto::TEMP::MapCompositionRoot& settings) {
    // The new composition is built first, so settings that throw leave the old one in place. Stale
    // tiles are collected before they are removed, because Remove erases from the map being
    // walked. Clearing _selection makes SetView select again although the view is the same.
    Engine::Log::Guard("The settings of the map", [&] {
        MapComposition next(settings);
        _composition = std::move(next);
        std::vector<TileCoord> stale;
        for (const auto& [coord, entry] : _tiles)
            if (!(_composition->Find(coord) == entry.source)) stale.push_back(coord);
        for (const TileCoord& coord : stale) Remove(coord);
        _selection = {};
        SetView(_view);
    });
}

bool MapTiles::SetView(const ViewPoint& view) {
    _view = view;
    // The game's radius is held between 0 and the map's: 500 within a map of 300 becomes 300.
    _view.gameAreaRadiusM = std::min(std::max(view.gameAreaRadiusM, 0.0), view.mapAreaRadiusM);
    if (!_composition) return false;
    const TileSelection selection(_view, _composition->MinLevel(), _composition->MaxLevel());
    if (_view.mapAreaRadiusM <= 0 || selection == _selection) return true;
    _selection = selection;
    Select(_selection.Tiles());
    return true;
}

void MapTiles::Select(const std::vector<TileCoord>& tiles) {
    const std::set<uint64_t> wanted = [&] {
        std::set<uint64_t> ids;
        for (const TileCoord& coord : tiles) ids.insert(coord.Index());
        return ids;
    }();
    std::vector<TileCoord> left;
    for (const auto& [coord, entry] : _tiles)
        if (!wanted.contains(coord.Index())) left.push_back(coord);
    for (const TileCoord& coord : left) Remove(coord);
    for (const TileCoord& coord : tiles) {
        // Tiles that stay in view keep their entry, and with it a load that is under way.
        if (_tiles.contains(coord)) continue;
        auto source = _composition->Find(coord);
        if (!source) continue;
        Entry& entry = _tiles[coord];
        entry.source = source;
        // The record is taken out whether or not it fits. The tile is used again only if its
        // source is unchanged and somebody still holds it; otherwise lock gives null and it is
        // loaded.
        if (const auto left = _left.extract(coord); left && left.mapped().source == source)
            entry.tile = left.mapped().tile.lock();
        if (entry.tile)
            _ready.push_back(entry.tile);
        else
            entry.loading = Load(coord, std::move(source));
    }
}

// The tile must be in _tiles. Its entry is taken out before handlers run, so they see the map
// without it.
void MapTiles::Remove(const TileCoord& coord) {
    const auto found = _tiles.find(coord);
    Entry entry = std::move(found->second);
    _tiles.erase(found);
    // A Load that ran on would bring the entry back through _tiles[coord].
    entry.loading.Stop();
    if (!entry.tile) return;
    constexpr size_t kMostLeft = 1000;
    // Records of tiles that nobody holds are swept out only above this size. Those still held
    // stay, so it is no hard limit.
    if (_left.size() > kMostLeft)
        std::erase_if(_left, [](const auto& left) { return left.second.tile.expired(); });
    _left[coord] = {std::move(entry.source), entry.tile};
    // A tile still in _ready was not announced yet, so its removal is not announced either.
    const bool waits = std::erase(_ready, entry.tile) > 0;
    _copyrightsChanged = true;
    if (!waits) tileDeleted.Run(entry.tile);
}

// What can't be had, or is damaged, is asked for again after a while.
Task<> MapTiles::Load(TileCoord coord, MapComposition::Source source) {
    // The pauses are 2, 4, 8, 16, 32 and then 60 seconds for as long as the tile is wanted.
    for (double pause = 2;; pause = std::min(pause * 2, 60.0)) {
        const TileDataPtr data = co_await _source->Get(source, coord);
        if (data) try {
                // Captures by value, so the background work has its own hold on the data and the
                // source. The language is the first two letters of the culture's name: "de-DE"
                // gives "de".
                const auto decode = [data, source, secrets = _source->Secrets()] {
                    const std::string language(Engine::Culture::Current().name.substr(0, 2));
                    return source.provider->map_type() == MapProvider::CORVANE_BUNDLE
                               ? DecodeBundleTile(*data, language)
                               : DecodeVectorTile(*secrets, *source.provider, *data, language);
                };
                const auto decoded = _scheduler->RunOnBackgroundThread(decode);
                const MapTilePtr tile = co_await decoded;
                _tiles[coord].tile = tile;
                // Shown has the tile from now on, while tileReady waits for the next OnUpdate.
                _ready.push_back(tile);
                co_return;
            } catch (const std::exception& failure) {
                LogError(std::string("Exception thrown while fetching tile (") + coord.ToString() + ") (" +
                         failure.what() + ")");
                _source->Forget(*source.provider, coord);
            }
        // Both missing data and a failed decoding end up here. The pause can't move into the
        // handler, as C++ forbids co_await there.
        _tiles[coord].isMissing = true;
        co_await Engine::RealSeconds(pause);
    }
}

void MapTiles::OnUpdate() {
    _copyrightsChanged |= !_ready.empty();
    // The list is emptied first, so tiles that a handler adds through SetView wait for the next
    // update and don't disturb this loop.
    for (const MapTilePtr& tile : std::exchange(_ready, {})) tileReady.Run(tile);
    if (!std::exchange(_copyrightsChanged, false)) return;

    int year = 0;
    std::set<std::string> names;
    for (const MapTilePtr& tile : Shown()) {
        year = std::max(year, tile->copyright.year);
        names.insert(tile->copyright.providers.begin(), tile->copyright.providers.end());
    }
    // The year 2020 with the names B and A gives "©2020 A, B"; without a year it is "A, B". The
    // set sorts the names and drops repeated ones.
    std::string text = year ? "©" + std::to_string(year) : "", before = year ? " " : "";
    for (const std::string& name : names) text += std::exchange(before, ", ") + name;
    if (text != std::exchange(_copyright, text)) copyrightUpdated.Run(_copyright);
}

std::vector<MapTilePtr> MapTiles::Shown() const {
    std::vector<MapTilePtr> shown;
    for (const auto& [coord, entry] : _tiles)
        if (entry.tile) shown.push_back(entry.tile);
    return shown;
}

// A tile counts until its first failure; later attempts don't. Decoded tiles count until they are
// announced.
bool MapTiles::AreMapTilesLoading() const {
    return !_composition || !_ready.empty() || std::ranges::any_of(_tiles, [](const auto& entry) {
        return !entry.second.tile && !entry.second.isMissing;
    });
}

}  // namespace Corvane::Platform::Maps
