#pragma once

#include "engine/physics/Physics.h"
#include "engine/ui/Gestures.h"

namespace Engine {

// Finds the colliders that the camera on its node sees, so that gestures beside them or above them hear of
// touches on them.
class CameraTouchLayer : public TouchLayer {
public:
    int layers = Physics::kAllLayers;  // of the colliders, see Physics::Mask

    std::optional<CastHit> Cast(glm::vec2 screen);
    Node* Hit(glm::vec2 screen) override;
    std::optional<glm::vec3> PointAt(glm::vec2 screen) override;

private:
    Inject<Physics> _physics;
};

// Drags its node along with the TransformGesture beside it, as the main camera sees it.
class DragMover : public Component {
public:
    // Of the plane that it moves in; zero for the one that faces the camera.
    glm::vec3 normal{0};

    void OnStart() override;

private:
    void Move();
};

}  // namespace Engine
