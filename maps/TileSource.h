#pragma once

#include <map>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "maps/MapComposition.h"
#include "maps/TileContainer.h"
#include "maps/TileData.h"

namespace Corvane::Scheduler {
class Scheduler;
}

namespace Corvane::Platform::Maps {

class INetwork;
class TileCache;

// Gets the bytes of tiles: from the cache, else over the network. Newer tiles come in bundles, which are
// downloaded once for all that ask meanwhile.
class TileSource : public Engine::Service {
public:
    TileSource();
    ~TileSource() override;
    void OnCreate() override;

    // None when neither has it.
    Engine::Task<TileDataPtr> Get(MapComposition::Source source, TileCoord coord);
    // For one that turned out to be damaged; the next Get downloads it anew.
    void Forget(const MapProvider& provider, const TileCoord& coord);

    const std::shared_ptr<const TileSecrets>& Secrets() const { return _secrets; }

private:
    struct Download {
        bool done = false;
        std::map<uint64_t, TileDataPtr> tiles;
    };
    using DownloadPtr = std::shared_ptr<Download>;
    Engine::Task<> Fetch(MapComposition::Source source, TileCoord asked, std::string url,
                         DownloadPtr download);
    TileCache& CacheOf(const MapProvider& provider);

    Engine::Inject<INetwork> _network;
    Engine::Inject<Corvane::Scheduler::Scheduler> _scheduler;
    std::shared_ptr<const TileSecrets> _secrets;
    std::unique_ptr<TileCache> _vectorTiles, _bundleTiles;
    std::map<std::string, DownloadPtr> _running;  // by address
};

}  // namespace Corvane::Platform::Maps
