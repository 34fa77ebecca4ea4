#pragma once

#include <map>

#include "engine/core/Node.h"
#include "maps/MapTile.h"
#include "world/scene/TileLook.h"

namespace Corvane::Platform::Maps {
class MapTiles;
}
namespace Corvane::Scheduler {
class Scheduler;
}

namespace Orvex {

struct TileMeshes;

// The tiles have changed what can be seen of them.
struct TileManagerUpdated {};

// Puts the tiles of the map into the scene. Those that were left stay for a while: they are there when the
// player comes back, and fill the gaps while others load.
class TileManager : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

    // A tile has got its meshes.
    HandlerList<const Corvane::Platform::Maps::MapTilePtr&, Node&> tileBuilt;

    // Moves all tiles; they lie where their place on the flat map is from here.
    void SetOffset(const glm::dvec3& offset);

    bool AreMapTilesLoading() const;
    float TimeToLastTileLoad() const;
    int CurLevel() const { return _level; }
    // The paler look on which regions show.
    void SwitchMapRenderer(bool showRegionMap);
    // Those that are left may go now.
    void CleanUp() { _cleanup = true; }

    bool KeepDeletedMapTiles = false;  // as long as there aren't too many
    bool ShowsAllHouses = false;       // also on coarse tiles, and without outlines

private:
    static constexpr size_t kMostTiles = 750, kTilesPerFrame = 2;
    static constexpr double kExpirationSeconds = 60;

    using MapTilePtr = Corvane::Platform::Maps::MapTilePtr;
    struct Tile {
        MapTilePtr tile;
        Ref<Node> node;
        std::optional<double> left;  // game time
    };

    void OnReady(const MapTilePtr& tile);
    void OnDeleted(const MapTilePtr& tile);
    Task<> Build(MapTilePtr tile);
    void ShowBuilt();
    void Fill(Node& node, const TileMeshes& meshes) const;
    void Arrange();
    void Prune();

    Inject<Corvane::Platform::Maps::MapTiles> _source;
    Inject<Corvane::Scheduler::Scheduler> _scheduler;
    TileLook _look;
    std::map<uint64_t, Tile> _tiles;
    std::deque<std::pair<MapTilePtr, std::shared_ptr<TileMeshes>>> _built;  // not yet in the scene
    glm::dvec3 _offset{0};
    int _level = 0, _building = 0;
    double _lastReady = -1;
    bool _changed = false, _loading = false, _cleanup = false;
};

}  // namespace Orvex
