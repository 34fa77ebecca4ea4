#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// A card in its sleeve. Whoever animates it moves the three controls, and what belongs to them follows.
class LockedCardRig : public Component {
public:
    Slot<Element> sleeveCtrl{this, "sleeveCtrl"}, flapCtrl{this, "flapCtrl"}, shadowCtrl{this, "shadowCtrl"};
    // Between the back of the sleeve and its front.
    Slot<Element> inside{this, "inside"};

    struct Fold {
        float innerTop, innerHeight, innerStretch;  // the latter is added to its vertical scale
        float flapTop, flapHeight, shadowTop, shadowAlpha;
    };
    // The flap hangs over the front. The higher its control, the more of it has been turned up; beyond the
    // limit the paper stretches.
    struct Paper {
        float flapCtrlLimit = 460, sleeveInnerBaseHeight = 400, flapShadowFadeHeight = 300;
        Fold FoldAt(float height, float scale = 1) const;
    } paper;

    void OnLateUpdate() override;

private:
    // Whether it has moved since the last time.
    class Control {
    public:
        bool HasMoved(const Node& node);

    private:
        std::optional<std::pair<glm::vec3, glm::vec3>> _last;
    };
    Control _sleeve, _flap, _shadowMove;
    Slot<Element> _sleeveInnerAnchor{this, "sleeveInnerAnchor"}, _sleeveFlapShadow{this, "sleeveFlapShadow"};
    Slot<Panel> _sleeveInner{this, "sleeveInner"}, _sleeveOutter{this, "sleeveOutter"},
        _sleeveFlap{this, "sleeveFlap"}, _shadow{this, "shadow"};
};

}  // namespace Orvex
