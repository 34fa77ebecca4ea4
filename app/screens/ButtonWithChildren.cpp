#include "app/screens/ButtonWithChildren.h"

namespace Orvex {

bool ButtonWithChildren::Begin(float& alpha) const {
    if (!Interactable()) alpha *= 0.4f;
    return true;
}
void ButtonWithChildren::DrawAbove(Painter& painter) {
    if (IsPressed()) painter.Rectangle(Transform().PaintArea(), {0, 0, 0, 0.1f}, _style.radius);
}

}  // namespace Orvex
