/*
 * Draws rings that grow and change colour with their age, and starts them at a steady rate. The
 * timer creates the ripple element on its host when there is none.
 */
#include "app/widgets/UIRipple.h"

#include "engine/core/Node.h"
#include "engine/paint/Painter.h"

namespace Orvex {

void UIRipple::CreateRipple(glm::vec2 position) {
    _rings.push_back({position, StartColor, EndColor, Loop().clock.gameTime});
}

void UIRipple::Draw(Painter& painter) {
    const double now = Loop().clock.gameTime;
    // Old rings go before the drawing, so the age below stays under 1: after 0.5 of 2 seconds it
    // is 0.25.
    std::erase_if(_rings, [&](const Ring& ring) { return now - ring.since >= Seconds; });
    const float reach = glm::length(Transform().Size()) / 2;
    for (const Ring& ring : _rings) {
        const float age = float(now - ring.since) / Seconds;
        painter.Ring(Transform().PaintArea().Center() + ring.position * glm::vec2(1, -1), reach * age, 8,
                     glm::mix(ring.from, ring.to, age));
    }
}

void RippleTimer::OnUpdate() {
    const double now = Loop().clock.gameTime;
    if (now < _next) return;
    _next = now + Rate;
    auto& ripple = Host().GetOrAdd<UIRipple>();
    ripple.CreateRipple(Offset);
    if (Colors.empty()) return;
    // A ring copies its colours when it starts, so these show from the next one on.
    ripple.StartColor = ripple.EndColor = Colors[_colorIndex % Colors.size()];
    ripple.EndColor.a = 0;
    ++_colorIndex;
}

}  // namespace Orvex
