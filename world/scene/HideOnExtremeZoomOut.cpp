/*
 * Switches its renderers off while the map's radius is wide, and on again at the least one.
 */
#include "world/scene/HideOnExtremeZoomOut.h"

#include "world/scene/Map.h"

namespace Orvex {

void HideOnExtremeZoomOut::OnUpdate() {
    // The gap between both keeps them from flickering.
    constexpr float kHide = 1.5f;
    const int radius = _map->MapAreaRadius(), least = _map->MinMapAreaRadius();
    // With a least radius of 1000 they go above 1500 and return at 1000.
    const bool hide = _isHidden ? radius > least : float(radius) > float(least) * kHide;
    if (std::exchange(_isHidden, hide) == hide) return;
    for (const auto& renderer : renderers)
        if (renderer) renderer->SetEnabled(!hide);
}

}  // namespace Orvex
