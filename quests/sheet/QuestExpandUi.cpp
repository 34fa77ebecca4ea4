/*
 * Runs a whole dialog in one coroutine: it looks for a quest-space item in the shop and offers it
 * until it is bought or the player closes. If the shop has none, it only shows the advice and
 * waits for the close button.
 */
#include "quests/sheet/QuestExpandUi.h"

#include "economy/Goods.h"
#include "economy/shop/StorePurchases.h"
#include "engine/ui/Tweens.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"

namespace Orvex {

using Npc::StoreItemProto;

Task<> QuestExpandUi::Run(Mode mode) {
    _buyButton->Hide();
    _warning->Hide();
    _title->SetTextKey(mode == OutOfSpace ? "Quest Log is full!" : "Quest Log");
    _text->SetTextKey("Finish or abandon a quest to take a new one.");
    co_await _store->GetStoreItems();
    const auto& items = _store->StoreItems->items();
    const auto found = std::ranges::find(items, StoreItemProto::QUEST_SPACE, &StoreItemProto::type);
    if (found == items.end()) {
        co_await Choice(*_closeButton);
        co_return;
    }
    // A copy, since the list it was found in could be replaced while the dialog waits.
    const StoreItemProto item = *found;
    // A gold price of 0 means the item is sold for the other currency. The warning then stays
    // hidden, as no balance of 0 or more is below 0.
    const int gold = Price(item, Resource::GOLD);
    _text->SetTextKey(mode == OutOfSpace ? "Finish or abandon a quest, or get more room for quests."
                                         : "Would you like to expand it?");
    _buyButton->Show();
    _buyButton->SetIcon(GoodOf(gold > 0 ? Resource::GOLD : Resource::EXPLORER)->icon);
    _buyButton->SetText(NumberText(gold > 0 ? gold : Price(item, Resource::EXPLORER)));
    bool isBought = false;
    while (!isBought) {
        // Checked anew in each round, as the balance may have changed since a failed purchase.
        _warning->Show(_inventory->Balances().gold() < gold);
        const Button* answer = co_await Choice(*_buyButton, *_closeButton);
        if (answer != &*_buyButton) co_return;
        _buyButton->SetInteractable(false);
        Tween leaping = Sequence(*this)
                            .Append(MoveAnchored(*_icon, {0, 100}, 0.8f).SetEase(Ease::InOutSine))
                            .Append(MoveAnchored(*_icon, {0, 0}, 0.8f).SetEase(Ease::OutBounce))
                            .Interval(0.5f)
                            .Run()
                            .SetLoops(-1);
        const auto reply = co_await _purchases->Buy(item, "");
        // The sequence loops without end, so it has to be killed, and it may stop in mid-leap,
        // hence the reset of the position.
        leaping.Kill();
        _icon->Transform().SetAnchoredPosition({0, 0});
        _buyButton->SetInteractable(true);
        isBought = reply.Success();
        _deals->TellIfLost(reply);
    }
}

}  // namespace Orvex
