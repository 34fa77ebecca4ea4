/*
 * Finds where a target lies on the screen and whether its middle is free for a touch, and turns
 * such areas into a painter's coordinates. CanBeTouched builds on Area, so what has no area can't
 * be touched either.
 */
#include "guide/TutorialTarget.h"

#include "engine/render/Camera.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

std::optional<Rect> TutorialTarget::Area() const {
    if (_point) return Rect{_point->x, _point->y, 0, 0};
    if (!_node || !_node->ActiveInHierarchy()) return {};
    if (const RectTransform* rect = _node->AsRect()) return rect->WorldArea();
    const Camera* camera = Camera::Main(_node->Scope());
    // Without a camera the -1 counts as a place behind it, so the depth check below gives no area.
    const glm::vec3 at = camera ? camera->WorldToScreen(_node->Position() + _offset) : glm::vec3(-1);
    return at.z > 0 ? std::optional(Rect{at.x, at.y, 0, 0}) : std::nullopt;
}

bool TutorialTarget::CanBeTouched() const {
    const auto area = Area();
    if (!area || _point) return area.has_value();
    const Ui& ui = Ui::In(_node->Scope());
    const Graphic* hit = ui.input->HitTest(area->Center());
    if (!_node->AsRect())
        return !hit && Rect{0, 0, ui.ScreenSize().x, ui.ScreenSize().y}.Contains(area->Center());
    if (!hit) return false;
    // It may be a place on a button.
    return hit->Host().IsBelow(*_node) || (hit->Host().Get<Control>() && _node->IsBelow(hit->Host()));
}

// One scale, taken from the widths, serves both axes: 400 units over 800 pixels give 0.5. On a
// screen 600 high, a rect at y 100 and 50 high starts at (600 - 100 - 50) * 0.5 = 225 from the
// top.
Rect ToPaint(const RectTransform& canvas, const Rect& pixels) {
    const Rect paint = canvas.PaintArea(), screen = canvas.WorldArea();
    const float unit = paint.width / screen.width;
    return {paint.x + (pixels.x - screen.x) * unit,
            paint.y + (screen.y + screen.height - pixels.y - pixels.height) * unit, pixels.width * unit,
            pixels.height * unit};
}

}  // namespace Orvex
