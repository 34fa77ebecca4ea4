#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// A globe that turns a chosen place towards the sun.
class Earth : public Component {
public:
    Ref<Node> marker;   // put on the place before the globe turns
    Ref<Node> marker2;  // and after
    Ref<Node> sun;      // at first the main camera
    float latitude = 51.50735f;
    float longitude = 0.127758f;
    float LatOffset = 2.2f;
    float LngOffset = 0.2f;
    bool runOnUpdate = false;
    bool rotate = true;

    void OnEnable() override;
    void OnLateUpdate() override {
        if (runOnUpdate) Calculate();
    }

    void Calculate();
    // That of a sphere collider on the globe or above it, else half the globe's width.
    float CalcRadius() const;
};

}  // namespace Orvex
