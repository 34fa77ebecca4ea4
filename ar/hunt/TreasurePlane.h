#pragma once

#include "engine/core/Component.h"

namespace Engine {
class ModelKit;
}
namespace Sightframe {
struct ARPlaneAnchor;
}

namespace Orvex {

class Effects;
class SoundManager;

// The flat ground where the treasure lies: an X on a mound, as wide as what is known of the ground, and the
// chest below.
class TreasurePlane : public Component {
public:
    void RefreshAnchor(const Sightframe::ARPlaneAnchor& plane);
    // The lid springs open. From then on the chest faces whoever is there.
    Task<> RevealChest(const Node& head);

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Inject<Effects> _effects;
    Inject<ModelKit> _kit;
    Inject<SoundManager> _sound;
    Ref<Node> _dirtMound, _cross, _treasureChest, _body, _lid;
    Ref<const Node> _head;
};

}  // namespace Orvex
