/*
 * Lets the player pick one of five resources and passes the choice on after the dialog's close
 * button. Taps only change a local value and the marking; Run compares it with the earlier wish at
 * the end, so going back and forth costs no request.
 */
#include "progression/profile/PreferredResource.h"

#include "economy/Goods.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/HeldChoice.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/social/TradeboxApi.h"

namespace Orvex {

using Resource::ResourceType;

// The order of the buttons as well: Mark and Run both find a button's resource by its index.
static constexpr ResourceType kResources[] = {Resource::GRAIN, Resource::LUMBER, Resource::WOOL,
                                              Resource::BRICK, Resource::ORE};

ResourceType PreferredResource::Of(const PlayerInventoryUpdate& inventory) {
    return TradeboxApi::WishOf(inventory.Held().Get<Inventory::PlayerStatsProto>().preferred_resource());
}

void PreferredResource::Mark(ResourceType chosen) {
    _resources->Show<Button>(std::size(kResources), [&](Button& button, size_t i) {
        button.SetStyle(kResources[i] == chosen ? "button square picked" : "button square");
        button.SetIcon(GoodOf(kResources[i])->icon);
    });
}

Task<> PreferredResource::Run() {
    // A choice still on its way is newer than the inventory and goes first; otherwise a reopened
    // dialog could mark the old wish.
    const auto* onItsWay = _choices->OnItsWay<ResourceType>("wish");
    const ResourceType before = onItsWay ? *onItsWay : Of(*_inventory);
    ResourceType chosen = before;
    Mark(chosen);
    const auto buttons = _resources->Host().GetAllInChildren<Button>();
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->Clicked.Add(*this, [this, &chosen, i] { Mark(chosen = kResources[i]); });
    co_await Choice(*_closeButton);
    // The handlers hold a reference to chosen, which ends with this coroutine, so they have to go
    // before it returns.
    for (Button* button : buttons) button->Clicked.Clear();
    if (chosen == before) co_return;
    // Takes the api and the value, not this dialog, so it can still be called once the dialog is
    // gone.
    const auto send = [&trades = *_trades, chosen] { return trades.SetPreferredResource(chosen); };
    SendHeldChoice(*_choices, *_deals, "wish", send, chosen);
}

}  // namespace Orvex
