#include "settlement/construction/QuickActionArrow.h"

#include "engine/core/FrameLoop.h"

namespace Orvex {

void QuickActionArrow::OnJoin() {
    PlaceMarker::OnJoin();
    SetStyle("avatar gold");
    SetIcon("down");
}

void QuickActionArrow::OnLateUpdate() {
    screenOffset.y = 60 + 12 * std::sin(float(Loop().clock.gameTime) * 6);
    PlaceMarker::OnLateUpdate();
}

}  // namespace Orvex
