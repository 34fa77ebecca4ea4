#pragma once

#include "engine/render/Color.h"
#include "engine/ui/Element.h"

namespace Orvex {

// Rings that spread from points of its element.
class UIRipple : public Element {
public:
    Color StartColor = kWhite, EndColor{1, 1, 1, 0};  // of the next ones
    float Seconds = 1;
    void CreateRipple(glm::vec2 position);
    void Draw(Painter& painter) override;

private:
    struct Ring {
        glm::vec2 position;
        Color from, to;
        double since;
    };
    std::vector<Ring> _rings;
};

// Starts one again and again, each in the next colour.
class RippleTimer : public Component {
public:
    glm::vec2 Offset{0};
    float Rate = 1;
    std::vector<Color> Colors;
    void OnUpdate() override;

private:
    double _next = 0;
    size_t _colorIndex = 0;
};

}  // namespace Orvex
