#pragma once

#include "app/widgets/FactionVisuals.h"

namespace Orvex {

// A border in the colour of the player's faction around what they do through their totem.
class TotemFrameOverlayUi : public Component {
public:
    enum class VisualMode { Off, Top, Both };
    void SetMode(VisualMode mode);

private:
    Slot<Element> _top{this, "top"}, _bottom{this, "bottom"};
    Slot<UI::FactionImageColor> _topEdge{this, "topEdge"}, _leftEdge{this, "leftEdge"},
        _rightEdge{this, "rightEdge"}, _bottomEdge{this, "bottomEdge"};
};

}  // namespace Orvex
