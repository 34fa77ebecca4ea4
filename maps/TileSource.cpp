#include "maps/TileSource.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "maps/Logging.h"
#include "maps/Network.h"
#include "maps/TileCache.h"
#include "protocol/world/GmmTile.pb.h"
#include "protocol/world/Tile.pb.h"
#include "runtime/messages/Message.h"
#include "runtime/scheduler/Scheduler.h"

namespace Corvane::Platform::Maps {

using Engine::Task;

namespace {

TileDataPtr ToTile(Proto::TEMP::MapTileDataProto& given) {
    const auto& at = given.map_tile();
    return std::make_shared<TileData>(
        TileData{TileCoord(at.zoom_level(), at.tile_index_x(), at.tile_index_y()), at.pertile_epoch(),
                 std::move(*given.mutable_tile_data()), std::move(*given.mutable_label_data())});
}

template <class T>
T Parsed(std::string_view bytes) {
    auto message = Orvex::ParseMessage<T>(bytes);
    if (!message) throw std::invalid_argument("Failed to parse MapTileData proto: not a valid message");
    return std::move(*message);
}

// The tiles in an answer, whatever the provider packs them in. Any thread.
std::vector<TileDataPtr> Unpack(const TileSecrets& secrets, MapProvider::MapType type,
                                const TileCoord& bundle, const std::string& bytes) {
    std::vector<TileDataPtr> tiles;
    if (type == MapProvider::CORVANE_BUNDLE) {
        const auto blob = Parsed<Proto::TiledBlob>(bytes);
        const auto content =
            Parsed<Proto::MapTileBundle>(OpenContainer(secrets, bundle, blob.encoded_data()));
        for (const auto& tile : content.tiles())
            tiles.push_back(std::make_shared<TileData>(TileData{
                TileCoord(tile.zoom(), tile.x(), tile.y()), content.epoch(), tile.SerializeAsString(), ""}));
    } else if (type == MapProvider::GMM_BUNDLE) {
        auto content = Parsed<Proto::TEMP::MapTileBundle>(bytes);
        for (auto& tile : *content.mutable_map_tile()) tiles.push_back(ToTile(tile));
    } else {
        auto tile = Parsed<Proto::TEMP::MapTileDataProto>(bytes);
        tiles.push_back(ToTile(tile));
    }
    return tiles;
}

bool IsBundled(const MapProvider& provider) { return provider.map_type() != MapProvider::OSM; }

}  // namespace

TileSource::TileSource() = default;
TileSource::~TileSource() = default;

void TileSource::OnCreate() {
    const auto& files = Scope().Get<Engine::Files>();
    _secrets = std::make_shared<TileSecrets>(TileSecrets::Load(files.Shipped()));
    _vectorTiles = std::make_unique<TileCache>(files.Data() / "gtc", Loop().workAtOnce);
    _bundleTiles = std::make_unique<TileCache>(files.Data() / "vtc", Loop().workAtOnce);
}

TileCache& TileSource::CacheOf(const MapProvider& provider) {
    return IsBundled(provider) ? *_bundleTiles : *_vectorTiles;
}

void TileSource::Forget(const MapProvider& provider, const TileCoord& coord) {
    CacheOf(provider).Forget(coord);
}

Task<TileDataPtr> TileSource::Get(MapComposition::Source source, TileCoord coord) {
    const MapProvider& provider = *source.provider;
    const TileDataPtr stored = co_await CacheOf(provider).Read(coord, source.epoch);
    if (stored) co_return stored;

    std::optional<int> level;
    TileCoord asked = coord;
    if (IsBundled(provider)) {
        const auto offset = BundleZoomOffset(provider, coord.zoom);
        if (!offset) {
            LogError("Could not find zoom offset for tile " + coord.ToString());
            co_return nullptr;
        }
        asked = coord.Parent(*offset);
        level = coord.zoom;
    }
    const std::string url =
        provider.base_url() +
        FormatPrintf(provider.query_format(), source.epoch, TileName(*_secrets, asked, source.epoch, level));
    const auto running = _running.find(url);
    const DownloadPtr download = running == _running.end() ? std::make_shared<Download>() : running->second;
    if (running == _running.end()) {
        _running[url] = download;
        Fetch(source, asked, url, download);  // may end at once
    }
    while (!download->done) co_await Engine::NextFrame();
    const auto found = download->tiles.find(coord.Index());
    co_return found == download->tiles.end() ? nullptr : found->second;
}

// Goes on whoever stops waiting for it.
Task<> TileSource::Fetch(MapComposition::Source source, TileCoord asked, std::string url,
                         DownloadPtr download) {
    NetworkResponse response = co_await _network->RequestAsync(url);
    if (response.success) try {
            const auto unpack = [secrets = _secrets, source, asked, bytes = std::move(response.bytes)] {
                return Unpack(*secrets, source.provider->map_type(), asked, bytes);
            };
            const auto unpacked = _scheduler->RunOnBackgroundThread(unpack);
            const std::vector<TileDataPtr> tiles = co_await unpacked;
            for (const TileDataPtr& tile : tiles) {
                download->tiles[tile->coord.Index()] = tile;
                CacheOf(*source.provider).Write(tile);
            }
        } catch (const std::exception& failure) {
            LogError("Tile " + asked.ToString() + ": " + failure.what());
        }
    download->done = true;
    _running.erase(url);
}

}  // namespace Corvane::Platform::Maps
