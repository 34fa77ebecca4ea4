/*
 * Works out one state per update and passes it on to the pictures or animators below the button
 * when it changes. Color tint needs no such step: it is applied while drawing.
 */
#include "app/screens/ButtonWithChildren.h"

#include "engine/core/Node.h"
#include "engine/motion/Animator.h"

namespace Orvex {

ButtonWithChildren::State ButtonWithChildren::CurrentState() const {
    // The first match wins: a selected button that is held shows Pressed, and one switched off
    // shows Disabled whatever the finger does.
    return !Interactable() ? Disabled
           : IsPressed()   ? Pressed
           : IsSelected()  ? Selected
           : _pointedAt    ? Highlighted
                           : Normal;
}

void ButtonWithChildren::OnUpdate() {
    const State state = CurrentState();
    if (state != _shown) Show(_shown = state);
}

void ButtonWithChildren::Show(State state) {
    if (transition == Transition::SpriteSwap)
        for (auto* picture : Host().GetAllInChildren<Picture>(true)) picture->SetOverride(sprites[state]);
    if (transition != Transition::Animation || triggers[state].empty()) return;
    for (auto* animator : Host().GetAllInChildren<Animator>()) {
        if (!animator->Enabled()) continue;
        // A trigger set earlier and not yet used up could otherwise fire along with the new one.
        for (const std::string& trigger : triggers) animator->ResetTrigger(trigger);
        animator->SetTrigger(triggers[state]);
    }
}

bool ButtonWithChildren::Begin(float& alpha) const {
    // Fades whatever is drawn with this alpha: 0.5 becomes 0.2.
    if (transition == Transition::ColorTint && !Interactable()) alpha *= 0.4f;
    return true;
}
void ButtonWithChildren::DrawAbove(Painter& painter) {
    if (transition == Transition::ColorTint && IsPressed())
        painter.Rectangle(Transform().PaintArea(), {0, 0, 0, 0.1f}, _style.radius);
}

}  // namespace Orvex
