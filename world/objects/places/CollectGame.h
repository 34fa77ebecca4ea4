#pragma once

#include "engine/core/Node.h"
#include "protocol/Forward.h"

namespace Orvex {

class ResourceCenterGamePiece;
class RewardsBox;

// What the player sees of an opened resource center: the heap, on the box with what it brings.
class CollectGame : public Component {
public:
    explicit CollectGame(Resource::ResourceType resource, float heapSize = 1)
        : _resource(resource), _heapSize(heapSize) {}

    ResourceCenterGamePiece& Heap() const { return *_heap; }
    RewardsBox& Box() const { return *_box; }
    // The heap falls off, and the box opens.
    void Open();

    void OnCreate() override;

private:
    const Resource::ResourceType _resource;
    const float _heapSize;
    Ref<ResourceCenterGamePiece> _heap;
    Ref<RewardsBox> _box;
};

}  // namespace Orvex
