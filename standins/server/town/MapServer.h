#pragma once

#include <map>
#include <mutex>

#include "maps/MapComposition.h"
#include "maps/Network.h"
#include "maps/TileContainer.h"
#include "runtime/math/LatLng.h"
#include "runtime/scheduler/ThreadPool.h"

namespace Orvex::StandIns {

// Serves the tiles of a map of the whole Earth. It knows them by their names only, so it looks for those
// around the places that the player looks at.
class MapServer : public Corvane::Platform::Maps::INetwork {
public:
    using Places = std::vector<LatLng>;
    MapServer(const std::filesystem::path& content, std::function<Places()> places, bool atOnce);

    Engine::Task<Corvane::Platform::Maps::NetworkResponse> RequestAsync(std::string url) override;

    // What the game server tells its clients about this one.
    static Corvane::Platform::Maps::Proto::TEMP::MapCompositionRoot Settings();

    bool reachable = true;

private:
    struct Asked {
        Corvane::Platform::Maps::TileCoord tile;
        std::optional<int> level;  // of the tiles in a bundle
    };
    std::optional<Asked> Find(const std::string& url);
    std::string Answer(const Asked& asked) const;

    const Corvane::Platform::Maps::TileSecrets _secrets;
    const std::function<Places()> _places;
    const bool _atOnce;
    std::map<std::string, Asked> _names;
    Places _known;                            // where these lie
    Corvane::Scheduler::ThreadPool _threads;  // ends first
};

}  // namespace Orvex::StandIns
