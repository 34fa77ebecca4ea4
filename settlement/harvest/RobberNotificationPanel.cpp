#include "settlement/harvest/RobberNotificationPanel.h"

#include "app/screens/Tapped.h"

namespace Orvex {

Task<> RobberNotificationPanel::Show() {
    _panel->Show();
    const glm::vec2 place = _panel->Transform().AnchoredPosition();
    _panel->Transform().SetAnchoredPosition(place - glm::vec2(0, _panel->Transform().Height() + 100));
    MoveAnchored(*_panel, place, 1).SetEase(Ease::OutQuad);
    co_await Tapped(*this, *_confirmButton);
    Hide();
}

Task<> RobberNotificationPanel::Hide() {
    const float height = _panel->Transform().Height();
    co_await MoveLocalBy(_panel->Host(), {0, -2 * (height + 10), 0}, 2).SetEase(Ease::OutQuad);
    _panel->Hide();
}

}  // namespace Orvex
