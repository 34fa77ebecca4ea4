#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Ease.h"

namespace Engine {
class Material;
}

namespace Orvex {

// Nothing to be seen, until somebody taps there: then a ship sails off into the sky and fades.
class VellumarEasterEgg : public Component {
public:
    // Where the ship leaves and where it is gone, seen from here.
    struct Pose {
        glm::vec3 place{0};
        float size = 1;
    };
    Pose shipStart{{0, 4, 0}, 1}, shipStop{{-26, 30, 40}, 0.3f};
    float animationDuration = 5;
    Ease animationEase = Ease::InOutSine;

    void OnCreate() override;

private:
    Task<> Sail();

    Ref<Node> _ship;
    std::shared_ptr<Material> _paint;
    Task<> _sailing;
};

}  // namespace Orvex
