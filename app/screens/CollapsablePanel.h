#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Toggle.h"

namespace Orvex {

// A panel that its toggle slides away, but for its edge.
class CollapsablePanel : public Component {
public:
    // As anchored heights; at first the panel rests where it was laid out and goes down by its own height.
    std::optional<float> collapsedYPosition, normalYPosition;
    float animTime = 0.25f;
    Ease animEase = Ease::InOutCirc;

    // On means collapsed.
    void OnCollapseToggle(bool isOn);
    bool Collapsed() const { return _collapsed; }

    void OnStart() override;

private:
    Slot<Toggle> _collapseButtonToggle{this, "collapseButtonToggle"};
    Slot<Graphic> _toggleOffGraphic{this, "toggleOffGraphic", Need::Optional};
    Slot<Element> _collapsablePanel{this, "collapsablePanel"};
    Tween _slide;
    bool _collapsed = false;
};

}  // namespace Orvex
