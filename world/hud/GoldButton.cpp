/*
 * Prices a button in gold and restyles it when the amount is set or the currency signal comes; a
 * second button leads to the rankings.
 */
#include "world/hud/GoldButton.h"

#include "app/screens/ScreenSignals.h"
#include "economy/Goods.h"
#include "protocol/inventory/Resource.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

void GoldButton::OnCreate() {
    SetIcon("coin");
    On<PlatformApiCurrencySignal>(&GoldButton::Refresh);
}

void GoldButton::SetAmount(int amount) {
    _amount = amount;
    SetText("-" + NumberText(amount));
    Refresh();
}
// An exact match is enough: at a price of 50, 50 gold gives the pay style and 49 the danger one.
bool GoldButton::HasEnough() const { return _inventory->Balances().gold() >= _amount; }
void GoldButton::Refresh() { SetStyle(HasEnough() ? "button pay" : "button danger"); }

void OpenMapButton::OnCreate() {
    Clicked.Add(*this, [this] {
        if (FireGoBack) Fire(GoBackScreenSignal{});
        Fire(RankingButtonSignal{});
    });
}

}  // namespace Orvex
