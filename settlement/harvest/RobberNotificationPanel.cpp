/*
 * Brings the notice up, waits for its button and lets it sink again.
 */
#include "settlement/harvest/RobberNotificationPanel.h"

#include "app/screens/Tapped.h"
#include "settlement/harvest/RisingPanel.h"

namespace Orvex {

Task<> RobberNotificationPanel::Show() {
    _panel->Show();
    RiseFromBelow(*_panel, 1);
    co_await Tapped(*this, *_confirmButton);
    // Not awaited, so Show ends with the tap while the panel is still sinking.
    Hide();
}

Task<> RobberNotificationPanel::Hide() {
    const float height = _panel->Transform().Height();
    // A panel 200 high sinks by 420.
    co_await MoveLocalBy(_panel->Host(), {0, -2 * (height + 10), 0}, 2).SetEase(Ease::OutQuad);
    _panel->Hide();
}

}  // namespace Orvex
