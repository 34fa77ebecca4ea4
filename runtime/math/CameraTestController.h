#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// For those who look for a camera's place: stands at a distance from a target and turns so that the target
// comes to lie at a point of the picture.
class CameraTestController : public Component {
public:
    Ref<Node> target;
    glm::vec2 viewportPosition{0.5f};
    float distance = 10, pitch = 0, orbit = 0;  // degrees
    bool animate = false;                       // goes there once, in a second

    struct Pose {
        glm::vec3 position;
        glm::quat rotation;
    };
    Pose Find();
    void OnUpdate() override;
};

}  // namespace Orvex
