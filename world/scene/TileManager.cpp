/*
 * Turns map tiles that come and go into nodes with meshes and colliders. A ready tile gets an
 * empty node at once; Build has its meshes made in the background and queues them in _built, from
 * where ShowBuilt fills the node a few frames or more later. Tiles that are left are only marked,
 * and stay in _tiles until Prune takes them. Changes set _changed, and OnUpdate then arranges all
 * tiles once and tells listeners.
 */
#include "world/scene/TileManager.h"

#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "maps/MapTiles.h"
#include "maps/Mercator.h"
#include "runtime/data/Layers.h"
#include "runtime/math/MathExt.h"
#include "runtime/scheduler/Scheduler.h"
#include "world/scene/RegionAreas.h"
#include "world/scene/TileMeshes.h"

namespace Orvex {

using Corvane::Platform::Maps::Shortest;

void TileManager::OnCreate() {
    _source->tileReady.Add(*this, &TileManager::OnReady);
    _source->tileDeleted.Add(*this, &TileManager::OnDeleted);
}

void TileManager::OnReady(const MapTilePtr& tile) {
    _lastReady = Loop().clock.gameTime;
    _level = tile->coord.zoom;
    _changed = true;
    Tile& known = _tiles[tile->coord.Index()];
    known.left.reset();
    // The same tile is back before it was pruned. Its node is still there and its meshes are shown
    // or on their way, so clearing `left` is enough.
    if (known.tile == tile) return;
    if (known.node) known.node->Destroy();
    known = {tile, Host().AddChild("Tile " + std::to_string(tile->coord.Index()))};
    Build(tile);
}

void TileManager::OnDeleted(const MapTilePtr& tile) {
    const auto found = _tiles.find(tile->coord.Index());
    if (found == _tiles.end()) return;
    // Only marked here; whether it goes, and when, is up to Prune.
    found->second.left = Loop().clock.gameTime;
    _changed = true;
    _cleanup |= !KeepDeletedMapTiles;
}

// The tile is taken by value because the coroutine may outlive the caller's reference. The
// background work holds copies of the tile and the choice of houses, and doesn't touch this
// object.
Task<> TileManager::Build(MapTilePtr tile) {
    ++_building;
    const auto houses = ShowsAllHouses                     ? TileMeshes::Houses::Flat
                        : tile->coord.zoom == kFinestLevel ? TileMeshes::Houses::Outlined
                                                           : TileMeshes::Houses::None;
    const auto make = [tile, houses] { return std::make_shared<TileMeshes>(*tile, houses); };
    const auto made = _scheduler->RunOnBackgroundThread(make);
    const std::shared_ptr<TileMeshes> meshes = co_await made;
    // Nothing suspends between this and the next line, so AreMapTilesLoading sees no gap while the
    // meshes change hands.
    --_building;
    _built.emplace_back(std::move(tile), meshes);
}

// A few with each frame, so that none takes long.
void TileManager::ShowBuilt() {
    for (size_t shown = 0; shown < kTilesPerFrame && !_built.empty(); _built.pop_front()) {
        const auto& [tile, meshes] = _built.front();
        const auto found = _tiles.find(tile->coord.Index());
        // The tile was pruned or replaced while its meshes were being made. They are dropped
        // without counting towards this frame's two.
        if (found == _tiles.end() || found->second.tile != tile) continue;
        Fill(*found->second.node, *meshes);
        tileBuilt.Run(tile, *found->second.node);
        // The new renderers get their order only in Arrange, so it has to run again.
        _changed = true;
        ++shown;
    }
}

void TileManager::Fill(Node& node, const TileMeshes& meshes) const {
    const auto show = [&](const char* name, std::shared_ptr<Mesh> mesh, int layer,
                          std::initializer_list<std::shared_ptr<Material>> materials) {
        if (mesh->triangles.empty()) return;
        Node& part = node.AddChild(name);
        part.SetLayer(layer);
        auto& renderer = part.Add<MeshRenderer>();
        renderer.mesh = std::move(mesh);
        renderer.castsShadow = false;
        // One material for each range of the mesh: for the roads, range 0 gets the rims and range
        // 1 the surface.
        for (size_t range = 0; const auto& material : materials) renderer.SetMaterial(material, range++);
    };
    show("InvalidTerrainCombined", meshes.water, Layers::InvalidPlacementTerrain, {_look.water});
    show("RoadsCombined", meshes.roads, Layers::InvalidPlacementTerrain, {_look.roadRims, _look.roads});
    show("NormalTerrainCombined", meshes.terrain, Layers::Terrain, {_look.terrain});
    show("StructureOutlinesCombined", meshes.outlines, Layers::Default, {_look.outlines});

    if (!meshes.isFinest) return;
    if (!meshes.water->triangles.empty()) {
        Node& water = node.AddChild("WaterCollider");
        water.SetLayer(Layers::InvalidPlacementTerrain);
        water.Add<Collider>().SetMesh(meshes.water->vertices,
                                      {meshes.water->triangles.begin(), meshes.water->triangles.end()});
    }
    Node& streets = node.AddChild("StreetRigidbody");
    for (const TileMeshes::Stretch& stretch : meshes.stretches) {
        Node& part = streets.AddChild("StreetCollider");
        part.SetLayer(Layers::StreetColliders);
        // A stretch from (0,0,0) to (0,0,10) gives a capsule at (0,0,5), turned from upright to
        // lie along z. The ends must differ, since normalize divides by their distance.
        part.SetLocalPosition((stretch.from + stretch.to) / 2.f);
        // Capsules stand upright by themselves.
        part.SetLocalRotation(
            MathExt::RotationBetween(MathExt::kUp, glm::normalize(stretch.to - stretch.from)));
        auto& collider = part.Add<Collider>();
        collider.SetCapsule(stretch.halfWidth, glm::distance(stretch.from, stretch.to));
        collider.SetTrigger(true);
    }
}

void TileManager::OnUpdate() {
    // Showing comes first, so that the check for loading counts only what is still queued. Prune
    // runs before _changed is read, so its removals are announced in the same frame.
    ShowBuilt();
    const bool loading = AreMapTilesLoading();
    _changed |= std::exchange(_loading, loading) != loading;
    // Who comes back from above finds what was left there.
    if ((_cleanup && !loading) || _tiles.size() > kMostTiles) Prune();
    if (!std::exchange(_changed, false)) return;
    Arrange();
    Fire(TileManagerUpdated{});
}

// Those that belong to the view lie on top of those that were left; these show of another level only as long
// as something is missing.
void TileManager::Arrange() {
    for (auto& [id, tile] : _tiles) {
        const auto& coord = tile.tile->coord;
        const glm::dvec3 origin = Shortest(tile.tile->Origin() - _offset);
        tile.node->SetLocalScale(glm::vec3(float(tile.tile->Size())));
        tile.node->SetLocalPosition(origin);
        tile.node->SetActive(!tile.left || coord.zoom == _level || _loading);
        constexpr int kMaterials = 5;
        // Rank 3 gives order 15; together with the highest material order, -56, that makes -41,
        // still under kOnTop at -40. Left tiles of other levels rank by zoom, so finer ones lie
        // above coarser ones.
        const int rank = !tile.left ? 3 : coord.zoom == _level ? 2 : coord.zoom - kFinestLevel;
        for (auto* renderer : tile.node->GetAllInChildren<MeshRenderer>(true))
            renderer->order = int8_t(rank * kMaterials);
    }
}

void TileManager::Prune() {
    _cleanup = false;
    const bool tooMany = _tiles.size() > kMostTiles;
    if (tooMany) Log::Info("PRUNING OLD MAP TILES");
    const double now = Loop().clock.gameTime;
    for (auto next = _tiles.begin(); next != _tiles.end();) {
        const Tile& tile = next->second;
        // A tile left at 100 stays at 130 and goes at 160. Over the limit age doesn't matter, but
        // tiles that weren't left stay even then.
        if (!tile.left || (!tooMany && now - *tile.left < kExpirationSeconds)) {
            ++next;
            continue;
        }
        tile.node->DestroyNow();
        next = _tiles.erase(next);
        _changed = true;
    }
}

void TileManager::SwitchMapRenderer(bool showRegionMap) {
    Scope().GetOrAdd<SceneRenderer>().globals.Set("_gRegionMap", showRegionMap ? 1.f : 0.f);
    _cleanup = true;
    if (!showRegionMap)
        if (auto* regions = Scope().Find<RegionAreas>()) regions->Clear();
}

// Nothing moves until the next OnUpdate, so several calls within one frame cost a single Arrange.
void TileManager::SetOffset(const glm::dvec3& offset) {
    _offset = offset;
    _changed = true;
}

bool TileManager::AreMapTilesLoading() const {
    // Also true for a second after the last tile came, which bridges short pauses between tiles.
    // Until it turns false, tiles of other levels keep filling gaps and a requested cleanup waits.
    return _building > 0 || !_built.empty() || _source->AreMapTilesLoading() || _tiles.empty() ||
           TimeToLastTileLoad() < 1;
}
float TileManager::TimeToLastTileLoad() const { return float(Loop().clock.gameTime - _lastReady); }

}  // namespace Orvex
