#pragma once

#include "engine/physics/RigidBody.h"
#include "engine/ui/Gestures.h"
#include "world/looks/MapModels.h"

namespace Orvex {

class MapLook;
class SoundManager;
class SwipePlane;

// The heap of an opened center was hit.
struct ResourceTriggeredSignal {};

// The heap of an opened resource center, piece by piece. It lies still until the player swipes through it or
// presses a piece; then all of it flies, once. Pieces can be dragged and thrown.
class ResourceCenterGamePiece : public Component {
public:
    // Before the first frame.
    Resource::ResourceType resource{};

    // While off, it can't be hit.
    void ToggleColliders(bool enable);
    // Off the box, towards whoever stands before it.
    void Fling(const Node& box);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFixedUpdate() override;

private:
    void AddPiece(const MapModels::Piece& piece, const std::shared_ptr<Mesh>& mesh);
    void Touched(glm::vec3 from);

    Inject<Physics> _physics;
    Inject<MapLook> _look;
    Inject<SoundManager> _sound{Need::Optional};
    std::vector<Ref<RigidBody>> _pieces;
    Ref<SwipePlane> _plane;
    Ref<Node> _wreckingBall;
    glm::vec3 _gravity{0};
    bool _active = true, _hit = false;
};

}  // namespace Orvex
