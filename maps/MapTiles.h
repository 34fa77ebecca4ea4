#pragma once

#include <set>
#include <unordered_map>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "maps/MapComposition.h"
#include "maps/MapTile.h"
#include "maps/TileSelection.h"

namespace Corvane::Scheduler {
class Scheduler;
}

namespace Corvane::Platform::Maps {

class TileSource;

// The map around a view: tiles are fetched, decoded and handed over as they come into reach, and taken back
// as they leave it.
class MapTiles : public Engine::Service {
public:
    void OnCreate() override;
    void OnUpdate() override;

    // False as long as the server has not said where maps come from.
    bool SetView(const ViewPoint& view);
    const ViewPoint& View() const { return _view; }

    std::vector<MapTilePtr> Shown() const;
    // Nobody waits for those that can't be had: they may come later.
    bool AreMapTilesLoading() const;

    Engine::HandlerList<const MapTilePtr&> tileReady, tileDeleted;
    Engine::HandlerList<const std::string&> copyrightUpdated;
    const std::string& CurrentCopyright() const { return _copyright; }

private:
    struct Entry {
        MapComposition::Source source;
        MapTilePtr tile;
        bool isMissing = false;
        Engine::Task<> loading;
    };
    // What somebody still holds need not be read anew when the view comes back.
    struct Left {
        MapComposition::Source source;
        std::weak_ptr<const MapTile> tile;
    };
    void UseSettings(const Proto::TEMP::MapCompositionRoot& settings);
    void Select(const std::vector<TileCoord>& tiles);
    Engine::Task<> Load(TileCoord coord, MapComposition::Source source);
    void Remove(const TileCoord& coord);

    Engine::Inject<TileSource> _source;
    Engine::Inject<Corvane::Scheduler::Scheduler> _scheduler;
    std::optional<MapComposition> _composition;
    ViewPoint _view;
    TileSelection _selection;
    std::unordered_map<TileCoord, Entry> _tiles;
    std::unordered_map<TileCoord, Left> _left;
    std::vector<MapTilePtr> _ready;
    bool _copyrightsChanged = false;
    std::string _copyright;
};

}  // namespace Corvane::Platform::Maps
