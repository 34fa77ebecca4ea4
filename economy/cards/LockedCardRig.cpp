/*
 * Carries the moves of three control elements over to the parts of the sleeve, in the late update.
 * Each control is compared with its last position and scale, and parts whose control has rested
 * are left alone.
 */
#include "economy/cards/LockedCardRig.h"

namespace Orvex {

static void Follow(Element& part, const Element& control) {
    part.Host().SetPosition(control.Host().Position());
    part.Host().SetLocalScale(control.Host().LocalScale());
}

bool LockedCardRig::Control::HasMoved(const Node& node) {
    const std::pair now(node.Position(), node.LocalScale());
    // The first call returns true, as nothing is stored yet, so the parts are laid out once even
    // if no control moves.
    return std::exchange(_last, now) != now;
}

// With the default sizes, a height of 150 leaves 310 of the flap and half the shadow; at 500 the
// flap is gone and the inner side stretches by 40/860.
auto LockedCardRig::Paper::FoldAt(float height, float scale) const -> Fold {
    const float turned = std::clamp(height, 0.f, flapCtrlLimit), inner = turned + sleeveInnerBaseHeight;
    return {
        std::max(height, 0.f),  inner,      std::max(height - flapCtrlLimit, 0.f) / (inner * scale), turned,
        flapCtrlLimit - turned, 2 * turned, std::clamp(1 - turned / flapShadowFadeHeight, 0.f, 1.f)};
}

void LockedCardRig::OnLateUpdate() {
    if (_sleeve.HasMoved(sleeveCtrl->Host())) {
        Follow(*_sleeveOutter, *sleeveCtrl);
        Follow(*_sleeveInnerAnchor, *sleeveCtrl);
    }
    if (_shadowMove.HasMoved(shadowCtrl->Host())) Follow(*_shadow, *shadowCtrl);
    if (!_flap.HasMoved(flapCtrl->Host())) return;
    // Read from x, because y also holds the stretch of an earlier update.
    const float scale = _sleeveInner->Host().LocalScale().x;
    const Fold fold = paper.FoldAt(flapCtrl->Transform().AnchoredPosition().y, scale);
    _sleeveInner->Transform().SetAnchoredPosition({0, fold.innerTop});
    _sleeveInner->Transform().SetHeight(fold.innerHeight);
    _sleeveInner->Host().SetLocalScale({scale, scale + fold.innerStretch, 1});
    _sleeveFlap->Transform().SetAnchoredPosition({0, fold.flapTop});
    _sleeveFlap->Transform().SetHeight(fold.flapHeight);
    _sleeveFlapShadow->Transform().SetAnchoredPosition({0, fold.shadowTop});
    _sleeveFlapShadow->SetAlpha(fold.shadowAlpha);
}

}  // namespace Orvex
