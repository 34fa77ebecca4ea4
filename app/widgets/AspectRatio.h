#pragma once

#include "engine/ui/Element.h"

namespace Orvex {

// 0 on screens of 15:8 and wider, 1 on very tall ones.
float CalculateAspectRatio(glm::vec2 screen);

// Stands where the form of the screen wants it.
class PositionWithAspectRatio : public Element {
public:
    glm::vec2 NormalPosition{0}, TallPosition{0};
    void OnStart() override;
};
class ScaleWithAspectRatio : public Component {
public:
    float NormalScale = 1, TallScale = 1;
    void OnStart() override;
};

}  // namespace Orvex
