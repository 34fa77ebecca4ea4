#pragma once

#include "engine/core/Node.h"
#include "protocol/Forward.h"

namespace Engine {
class MeshRenderer;
}

namespace Orvex {

// A crate with goods of one kind; one of a fabled kind looks that way.
class CollectibleTradeboxVisuals : public Component {
public:
    void SetResource(Resource::ResourceType resource);
    // Pops out of its place towards the camera, lands and is gone.
    Task<> Play(Resource::ResourceType resource);

private:
    // From the outside in: the way, the turn, the swelling, and the crate that jumps.
    Ref<Node> _root, _pivot, _scale;
    Ref<MeshRenderer> _box;
};

}  // namespace Orvex
