#pragma once

#include "engine/core/Node.h"

namespace Engine {
class MeshRenderer;
}

namespace Orvex {

// Turns what only decorates with the main light, about the vertical.
class AlignToSunMoon : public Component {
public:
    glm::vec3 rotationOffset{0};  // degrees

    void OnLateUpdate() override;
};

// What stands in the sky, far behind everything: the sun, the glow where it rises and sets, moon and stars,
// and clouds.
class AtmosphereSky : public Component {
public:
    // How much there is of each, in that order.
    void Show(const glm::vec4& opacities);

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Ref<Node> _root;
    std::array<Ref<MeshRenderer>, 4> _groups;
};

}  // namespace Orvex
