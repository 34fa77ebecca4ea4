#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// Somebody on the map whom the camera can follow: the player's figure, or the totem.
class IWorldTarget {
public:
    virtual ~IWorldTarget() = default;
    virtual Node& WorldTransform() = 0;
    virtual Node& CameraTransform() = 0;  // what the camera turns around
    virtual void OnTargetActivated() {}
    virtual void OnTargetDeactivated() {}
};

struct TargetActivated {
    IWorldTarget* Target;
};
struct TargetDeactivated {
    IWorldTarget* Target;
};

// Knows whom the camera follows. The first one there is where ResetTarget leads.
class WorldTargetController : public Component {
public:
    IWorldTarget* ActiveTarget() const { return _active; }
    // Around whom everything is drawn: for a moment something else, such as a place that is asked about.
    // Null until there is anybody.
    Node* Followed() const;

    void ActivateTarget(IWorldTarget* target);
    void ResetTarget() { ActivateTarget(_initial); }
    void SetTempTarget(Ref<Node> node) { _temporary = std::move(node); }
    // To be called by a target that ends.
    void Forget(IWorldTarget& target);

private:
    IWorldTarget *_initial = nullptr, *_active = nullptr;
    Ref<Node> _temporary;
};

}  // namespace Orvex
