/*
 * Lays tiles over a park's cells, a few each frame, and settles which park has a cell that several
 * claim. ChooseCells fills _uncompacted, and OnUpdate walks it with _next, taking each cell from
 * ParkCells before AddTile builds there. A vast park gets only cells near the player, chosen anew
 * as the player moves. Setting _next to 0 repeats the walk without doubling tiles, because cells
 * in _tiles are skipped.
 */
#include "world/parkplay/ParkPlayRegion.h"

#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/looks/MapModels.h"
#include "world/parkplay/ParkHarvester.h"
#include "world/parkplay/ParkOutline.h"
#include "world/parkplay/ParkPlayTile.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Map.h"

namespace Orvex {

// Depends only on the cell and the list, which mustn't be empty. Multiplying scatters neighbouring
// cells; the last decimal digit of the upper half then picks the first resource for 0 to 5, the
// second for 6 to 8, the third for 9. With two resources, 9 falls to the second.
Resource::ResourceType ResourceOnTile(const Rpc::ParkRegionEntity& park, H3Index cell) {
    const uint64_t lot = (cell * 0x9E3779B97F4A7C15) >> 32;
    const int rank = lot % 10 < 6 ? 0 : lot % 10 < 9 ? 1 : 2;
    const auto& resources = park.resource_distribution();
    return Resource::ResourceType(resources[std::min(rank, resources.size() - 1)]);
}

bool ParkCells::Take(H3Index cell, const ParkPlayRegion& region) {
    // The first comer keeps the cell, and may ask for it again.
    return _owners.emplace(cell, &region).first->second == &region;
}
void ParkCells::Release(const ParkPlayRegion& region) {
    if (std::erase_if(_owners, [&](const auto& cell) { return cell.second == &region; })) Released.Run();
}

static constexpr double kReach = 500, kStep = 150;  // metres

static void AddCellsNear(const LatLng& place, H3Index cell, std::vector<H3Index>& found) {
    constexpr double kCoarsest = 1.6e6;  // from the middle to the outermost child
    const int resolution = h3GetResolution(cell);
    // Shrinks by the square root of 7 with each resolution: at 4 it is 1.6e6 / 49, about 32,650
    // metres. Without it, a coarse cell with a distant middle would be skipped though some
    // children are near.
    const double radius = kCoarsest / std::pow(7, resolution / 2.0);
    if (resolution > ParkPlayRegion::kResolution ||
        Map::GetDistanceInMeters(h3ToGeo(cell), place) > kReach + radius)
        return;
    if (resolution == ParkPlayRegion::kResolution) return found.push_back(cell);
    for (const H3Index child : h3ToChildren(cell, resolution + 1)) AddCellsNear(place, child, found);
}

void ParkPlayRegion::OnCreate() {
    Host().GetInParents<HideWhenPOIOpens>()->minds |= kTotemMode | kOverspeed;
    if (_entity->park_region().resource_distribution().empty())
        return Log::Error("the park " + _entity->id() + " has no resources");
    for (const int64_t cell : _entity->park_region().hex_ids())
        if (h3IsValid(H3Index(cell))) _cellsOfPark.push_back(H3Index(cell));
    // Counted without expanding, so the full list of a vast park is never built.
    _isVast = maxUncompactSize(_cellsOfPark, kResolution) > kMostCells;
    ChooseCells();
    // What another park leaves may be ours.
    _cells->Released.Add(*this, [this] { _next = 0; });
}

void ParkPlayRegion::ChooseCells() {
    _next = 0;
    if (!_isVast) {
        _uncompacted = uncompact(_cellsOfPark, kResolution);
        return;
    }
    _uncompacted.clear();
    _chosenFrom = _map->LatestPlayerLatLng();
    for (const H3Index cell : _cellsOfPark) AddCellsNear(_chosenFrom, cell, _uncompacted);
    const std::set<H3Index> near(_uncompacted.begin(), _uncompacted.end());
    // Cells dropped here still belong to this park in ParkCells, so Take succeeds when the player
    // comes back.
    std::erase_if(_tiles, [&](const auto& entry) {
        const auto& [cell, tile] = entry;
        if (near.contains(cell)) return false;
        if (tile) tile->Destroy();
        return true;
    });
}

void ParkPlayRegion::OnUpdate() {
    if (_isVast && Map::GetDistanceInMeters(_chosenFrom, _map->LatestPlayerLatLng()) > kStep) ChooseCells();
    constexpr int kTilesAFrame = 4;
    // Only new tiles count: 100 of them take 25 frames, however many cells are skipped.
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
    // The first corner gives size and direction. At 20 from the middle, with a model radius of 10,
    // the scale is 1.94; a corner towards -z means a turn of 90 degrees.
    const glm::vec3 corner = _map->LocationToGlobalMapPosition(h3ToGeoBoundary(cell).front()) - middle;
    Node& tile = Host().AddChild("Tile");
    tile.SetPosition(middle);
    constexpr float kGap = 0.97f;
    tile.SetLocalScale(glm::vec3(glm::length(corner) / MapModels::kParkTileRadius * kGap));
    tile.SetLocalRotation(FromEuler({0, glm::degrees(std::atan2(-corner.z, corner.x)), 0}));
    // ParkPlayHarvester parses this id back into a cell, so it must stay decimal.
    tile.Add<ParkPlayTile>(ParkPlayTile::Settings{.id = std::to_string(cell),
                                                  .region = _entity->id(),
                                                  .resource = ResourceOnTile(_entity->park_region(), cell)},
                           *_harvester);
    _tiles.emplace(cell, tile);
}

}  // namespace Orvex
