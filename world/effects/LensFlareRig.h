#pragma once

#include "engine/ui/Element.h"
#include "world/effects/Effects.h"

namespace Orvex {

// A light so bright that it glares and is mirrored in the lens. Others drive its strength and scale, each
// frame if they like.
class LensFlareRig : public Element {
public:
    float Strength = 0;  // from 0 to 1
    float Scale = 1;
    Color Tint{1, 0.95f, 0.8f, 1};
    FlightTarget FlareTarget{.viewport = {0.5f, 0.6f}};
    // The mirror images lie on the lines from the light through these.
    glm::vec2 LensCenter{0.5f, 0.5f}, SubjectCenter{0.5f, 0.4f};

    // Where an element lies that is mirrored at the middle: 0.5 is on it, 1 as far beyond as the light is
    // before.
    static glm::vec2 MirroredAt(glm::vec2 light, glm::vec2 middle, float distanceMultiplier) {
        return light + (middle - light) * distanceMultiplier * 2.f;
    }
    void Draw(Painter& painter) override;

private:
    Inject<Effects> _effects;
};

}  // namespace Orvex
