#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Hangs over a place of the world, or over a thing and moves with it.
class PlaceMarker : public Picture {
public:
    glm::vec3 place{0};
    Ref<Node> target;
    float height = 0;  // above the thing, in the world
    glm::vec2 screenOffset{0};

    // Unless at once, it fades.
    void Destroy(bool immediate);

    // A finger on it means the thing.
    bool BlocksTouches() const override { return false; }
    void OnJoin() override;
    void OnLateUpdate() override;
};

}  // namespace Orvex
