#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// The player has taken the gold that the dice had found.
struct GoldCollected {};

// Rises from below the screen with gold, until the player takes it, and is gone then.
class SettlementViewDiceCollectGoldUi : public Component {
public:
    void Show(int amount);

    void OnCreate() override;

private:
    Task<> OnCollect();

    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _amount{this, "amount"};
    Slot<Button> _collectButton{this, "collectButton"};
};

}  // namespace Orvex
