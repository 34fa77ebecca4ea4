/*
 * Creates the box and, at the height of a raised tile, the heap, both for the same resource; Open
 * relies on OnCreate having made them and flings the heap before opening the box.
 */
#include "world/objects/places/CollectGame.h"

#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/places/RewardsBox.h"

namespace Orvex {

void CollectGame::OnCreate() {
    _box = Host().Create<RewardsBox>();
    Node& heap = Host().AddChild("Heap");
    heap.SetLocalPosition({0, MapModels::kStepHeight + MapModels::kTileHeight, 0});
    heap.SetLocalScale(glm::vec3(_heapSize));
    _heap = heap.Add<ResourceCenterGamePiece>();
    _box->resource = _heap->resource = _resource;
}

void CollectGame::Open() {
    _heap->Fling(_box->Host());
    _box->Open();
}

}  // namespace Orvex
