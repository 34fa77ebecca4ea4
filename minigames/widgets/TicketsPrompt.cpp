/*
 * Tells the player what is missing and offers up to three affordable items. Run waits in a loop on
 * _chosen, which the buttons set: -1 means no choice yet, -2 means leave, and from 0 on it is an
 * index into _items. Load fills _items and the buttons meanwhile. The dialog ends with true after
 * a purchase, and with false on leaving.
 */
#include "minigames/widgets/TicketsPrompt.h"

#include "economy/EconomySignals.h"
#include "economy/shop/StorePurchases.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"

namespace Orvex {

Task<bool> TicketsPrompt::Run(int missingTickets, int missingTotems) {
    // Of the store's items: only tickets, only totem tokens, both.
    constexpr uint32_t kTickets = 501, kTotems = 502, kBoth = 503;
    std::string missing;
    if (missingTickets > 0) missing += std::to_string(missingTickets) + " <sprite name=\"eventTicket\">   ";
    if (missingTotems > 0) missing += std::to_string(missingTotems) + " <sprite name=\"totemToken\">";
    _missing->SetText(missing);
    _storeButton->Hide();
    _storeButton->Clicked.Add(*this, [this] {
        Fire(kIapShop.With({"general:minigames"}));
        _chosen = -2;
    });
    _closeButton->Clicked.Add(*this, [this] { _chosen = -2; });
    _closeButton->Host().GetOrAdd<AndroidBackButton>();
    // Not awaited, so the player can close the dialog while the offers are still loading. With 2
    // tickets and no totems missing the group is 501; with both missing it is 503.
    Load(missingTotems < 1 ? kTickets : missingTickets < 1 ? kTotems : kBoth);
    while (true) {
        co_await Until([this] { return _chosen != -1; });
        if (_chosen < 0) co_return false;
        _offers->Hide();
        // No way out by this button while a purchase is under way, as its outcome decides what Run
        // returns.
        _closeButton->SetInteractable(false);
        _text->SetTextKey("One moment ...");
        const auto reply = co_await _purchases->Buy(_items[size_t(_chosen)], "");
        if (reply.Success()) co_return true;
        _text->SetText(_purchases->Refusal(reply));
        _closeButton->SetInteractable(true);
        // Without this the wait above would pass at once and buy the same item again.
        _chosen = -1;
    }
}

// The cheapest that the player can pay.
Task<> TicketsPrompt::Load(uint32_t group) {
    constexpr size_t kMost = 3;
    _text->SetTextKey("One moment ...");
    const auto reply = co_await _store->GetStoreItems();
    // Read after the store has answered, so that the offers fit the gold held by then.
    const int gold = _inventory->Balances().gold();
    for (const auto& item : reply->items())
        if (item.group() == group && Price(item, Resource::GOLD) <= gold) _items.push_back(item);
    // Sorted before the cut, so the three cheapest remain; equal prices keep the store's order.
    std::ranges::stable_sort(_items, {}, [](const auto& item) { return Price(item, Resource::GOLD); });
    if (_items.size() > kMost) _items.resize(kMost);
    _text->SetTextKey(_items.empty() ? "The shop may have something for you."
                                     : "You could get this right now:");
    _storeButton->Show(_items.empty());
    _offers->Show<Button>(_items.size(), [this](Button& button, size_t i) {
        button.SetStyle("button pay");
        button.SetText(_items[i].title() + ": " + std::to_string(Price(_items[i], Resource::GOLD)));
        // The index stays valid because _items is not changed after the buttons are made.
        button.Clicked.Add(*this, [this, i] { _chosen = int(i); });
    });
}

}  // namespace Orvex
