#include "world/parkplay/ParkPlayRegion.h"

#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/looks/MapModels.h"
#include "world/parkplay/ParkHarvester.h"
#include "world/parkplay/ParkOutline.h"
#include "world/parkplay/ParkPlayTile.h"
#include "world/scene/Map.h"

namespace Orvex {

Resource::ResourceType ResourceOnTile(const Rpc::ParkRegionEntity& park, H3Index cell) {
    const uint64_t lot = (cell * 0x9E3779B97F4A7C15) >> 32;
    const int rank = lot % 10 < 6 ? 0 : lot % 10 < 9 ? 1 : 2;
    const auto& resources = park.resource_distribution();
    return Resource::ResourceType(resources[std::min(rank, resources.size() - 1)]);
}

bool ParkCells::Take(H3Index cell, const ParkPlayRegion& region) {
    return _owners.emplace(cell, &region).first->second == &region;
}
void ParkCells::Release(const ParkPlayRegion& region) {
    if (std::erase_if(_owners, [&](const auto& cell) { return cell.second == &region; })) Released.Run();
}

void ParkPlayRegion::OnCreate() {
    std::vector<H3Index> cells;
    for (const int64_t cell : _entity->park_region().hex_ids())
        if (h3IsValid(H3Index(cell))) cells.push_back(H3Index(cell));
    const int64_t size = maxUncompactSize(cells, kResolution);
    if (size > kMostCells || _entity->park_region().resource_distribution().empty()) {
        Log::Error("the park " + _entity->id() + " has " + std::to_string(size) + " cells or no resources");
        return;
    }
    _uncompacted = uncompact(cells, kResolution);
    // What another park leaves may be ours.
    _cells->Released.Add(*this, [this] { _next = 0; });
}

void ParkPlayRegion::OnUpdate() {
    constexpr int kTilesAFrame = 4;
    for (int made = 0; made < kTilesAFrame && _next < _uncompacted.size();) {
        const H3Index cell = _uncompacted[_next++];
        if (_tiles.contains(cell) || !_cells->Take(cell, *this)) continue;
        AddTile(cell);
        ++made;
    }
}

void ParkPlayRegion::ShowOutline(bool show) {
    if (_outline) _outline->Destroy();
    if (show) _outline = Host().Create<ParkOutline>(_uncompacted).Host();
}

// A tile is as large, and turned, as its cell is there.
void ParkPlayRegion::AddTile(H3Index cell) {
    const glm::vec3 middle = _map->LocationToGlobalMapPosition(h3ToGeo(cell));
    const glm::vec3 corner = _map->LocationToGlobalMapPosition(h3ToGeoBoundary(cell).front()) - middle;
    Node& tile = Host().AddChild("Tile");
    tile.SetPosition(middle);
    constexpr float kGap = 0.97f;
    tile.SetLocalScale(glm::vec3(glm::length(corner) / MapModels::kParkTileRadius * kGap));
    tile.SetLocalRotation(FromEuler({0, glm::degrees(std::atan2(-corner.z, corner.x)), 0}));
    tile.Add<ParkPlayTile>(ParkPlayTile::Settings{.id = std::to_string(cell),
                                                  .region = _entity->id(),
                                                  .resource = ResourceOnTile(_entity->park_region(), cell)},
                           *_harvester);
    _tiles.emplace(cell, tile);
}

}  // namespace Orvex
