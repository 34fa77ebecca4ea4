#include "settlement/harvest/SettlementViewDiceCollectGoldUi.h"

namespace Orvex {

void SettlementViewDiceCollectGoldUi::OnCreate() {
    _panel->Hide();
    _collectButton->Clicked.Add(*this, [this] {
        if (_collectButton->Interactable()) OnCollect();
    });
}

void SettlementViewDiceCollectGoldUi::Show(int amount) {
    _amount->SetText("+" + std::to_string(amount));
    _panel->Show();
    const glm::vec2 place = _panel->Transform().AnchoredPosition();
    _panel->Transform().SetAnchoredPosition(place - glm::vec2(0, _panel->Transform().Height() + 100));
    MoveAnchored(*_panel, place, 1).SetEase(Ease::OutQuad);
}

Task<> SettlementViewDiceCollectGoldUi::OnCollect() {
    constexpr float TRANSITION_DURATION = 0.5f;
    _collectButton->SetInteractable(false);
    co_await Fade(*_panel, 0, TRANSITION_DURATION);
    Fire(GoldCollected{});
    Host().Destroy();
}

}  // namespace Orvex
