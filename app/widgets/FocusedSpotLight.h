#pragma once

#include "engine/core/Component.h"
#include "engine/render/Color.h"

namespace Orvex {

// Light that falls from above on one thing in the world.
class FocusedSpotLight : public Component {
public:
    struct Description {
        Color color = Rgb(0xFFF1C2);
        float radius = 4;  // on the ground
        float height = 12;
    };
    Description SpotLight;

    // Beside the target in the tree, at that height.
    void Initialize(const Node& target, float yPosition);
    void OnStart() override;
};

}  // namespace Orvex
