/*
 * Shrinks another node while the button is held and springs it back on release.
 */
#include "app/widgets/ButtonAnimator.h"

#include "engine/core/Node.h"

namespace Orvex::UI {

void ButtonAnimator::OnPress(const Touch&) {
    if (!TargetSceneObject || !Interactable()) return;
    // Remembered once, before the first tween, because a later press may catch the node halfway
    // through its spring.
    if (!_startScale) _startScale = TargetSceneObject->LocalScale();
    _scaling.Kill();
    // Only the sign of the old scale counts, so (-1, 1, 1) goes to (-0.95, 0.95, 0.95) and stays
    // mirrored.
    _scaling = Scale(*TargetSceneObject, glm::sign(*_startScale) * ScalePressed, 0.25f);
    _scaling.SetEase(Ease::OutElastic);
}

void ButtonAnimator::OnRelease(const Touch&) {
    // Does not ask Interactable, so a button disabled while held still lets go.
    if (!TargetSceneObject || !_startScale) return;
    _scaling.Kill();
    _scaling = Scale(*TargetSceneObject, *_startScale, 0.25f);
    _scaling.SetEase(Ease::OutElastic);
}

}  // namespace Orvex::UI
