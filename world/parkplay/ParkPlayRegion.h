#pragma once

#include <map>

#include "engine/core/Node.h"
#include "protocol/Forward.h"
#include "runtime/math/H3.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class Map;
class ParkPlayHarvester;
class ParkPlayRegion;

// Six in ten tiles hold the park's first resource, three the second, one the third: always the same ones.
Resource::ResourceType ResourceOnTile(const Rpc::ParkRegionEntity& park, H3Index cell);

// Which park a cell belongs to: where two overlap, to the one that was there first.
class ParkCells : public Service {
public:
    // False when it is another's.
    bool Take(H3Index cell, const ParkPlayRegion& region);
    void Release(const ParkPlayRegion& region);
    HandlerList<> Released;

private:
    std::map<H3Index, const ParkPlayRegion*> _owners;
};

// A park: on each of its cells lies a tile. They come a few in each frame; those of a vast park only around
// the player.
class ParkPlayRegion : public Component {
public:
    static constexpr int kResolution = 12;
    static constexpr int64_t kMostCells = 5000;

    explicit ParkPlayRegion(Orvex::MapEntity entity) : _entity(std::move(entity)) {}

    void ShowOutline(bool show);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override { _cells->Release(*this); }

private:
    void ChooseCells();
    void AddTile(H3Index cell);

    const Orvex::MapEntity _entity;
    Inject<Map> _map;
    Inject<ParkCells> _cells;
    Inject<ParkPlayHarvester> _harvester;
    std::vector<H3Index> _cellsOfPark, _uncompacted;
    bool _isVast = false;
    Corvane::Platform::Maps::LatLng _chosenFrom;
    std::map<H3Index, Ref<Node>> _tiles;
    Ref<Node> _outline;
    size_t _next = 0;
};

}  // namespace Orvex
