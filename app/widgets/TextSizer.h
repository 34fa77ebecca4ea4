#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// How large a text may get: along the axes it controls as it says itself, along the others as its element
// has room.
class TextSizer : public Component {
public:
    enum Mode { None, Horizontal, Vertical, Both };

    Mode ControlAxes = Both;
    glm::vec2 Padding{0}, MinSize{0};
    glm::vec2 MaxSize{1000, std::numeric_limits<float>::infinity()};

    virtual float MinX() const { return ControlAxes & Horizontal ? MinSize.x : Room().x; }
    virtual float MinY() const { return ControlAxes & Vertical ? MinSize.y : Room().y; }
    virtual float MaxX() const { return ControlAxes & Horizontal ? MaxSize.x : Room().x; }
    virtual float MaxY() const { return ControlAxes & Vertical ? MaxSize.y : Room().y; }

private:
    glm::vec2 Room() const {
        const Rect own = Host().AsRect()->Area();
        return glm::vec2(own.width, own.height) - Padding;
    }
};

}  // namespace Orvex
