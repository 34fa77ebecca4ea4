#pragma once

#include "engine/render/Color.h"
#include "engine/ui/Element.h"

namespace Orvex {

// A flash and confetti over a button that gives something: `button.Host().Create<ButtonBurstVFX>();`
class ButtonBurstVFX : public Element {
public:
    std::vector<Color> Colors{Rgb(0xF7BE3A), Rgb(0x1F76AC), Rgb(0xBE322E), Rgb(0x2FB573), kWhite};

    void OnCreate() override;
    void OnUpdate() override;
    void Draw(Painter& painter) override;

private:
    struct Piece {
        glm::vec2 speed;  // units a second, y downwards
        float size, spin;
        Color color;
    };
    std::vector<Piece> _pieces;
    double _since = 0;
};

}  // namespace Orvex
