/*
 * Shows the gold, lets it rise and waits for the button; taking it fades the panel, fires
 * GoldCollected and destroys the node.
 */
#include "settlement/harvest/SettlementViewDiceCollectGoldUi.h"

#include "settlement/harvest/RisingPanel.h"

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
    RiseFromBelow(*_panel, 1);
}

Task<> SettlementViewDiceCollectGoldUi::OnCollect() {
    constexpr float TRANSITION_DURATION = 0.5f;
    // Comes before the fade, so that a second tap cannot collect again while it runs.
    _collectButton->SetInteractable(false);
    co_await Fade(_panel->Host().GetOrAdd<CanvasGroup>(), 0, TRANSITION_DURATION);
    Fire(GoldCollected{});
    Host().Destroy();
}

}  // namespace Orvex
