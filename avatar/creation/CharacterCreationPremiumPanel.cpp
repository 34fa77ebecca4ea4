/*
 * Offers a piece of clothing for gold while it is tried on. Offer notes the piece and the time,
 * then Load finds it in the store and slides the panel in; a piece that isn't listed runs Closed
 * instead. Purchase buys it, looks into the inventory for the outcome and runs Bought.
 */
#include "avatar/creation/CharacterCreationPremiumPanel.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "runtime/text/NumberText.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/IStore.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"

namespace Orvex {

void CharacterCreationPremiumPanel::OnCreate() {
    SlideInPanel::OnCreate();
    _purchaseButton->Clicked.Add(*this, [this] {
        // One purchase at a time: a tap during a running one is ignored.
        if (!_purchasing.Running()) _purchasing = Purchase();
    });
    _closeButton->Clicked.Add(*this, [this] {
        Withdraw();
        Closed.Run();
    });
}

void CharacterCreationPremiumPanel::Offer(const Gmt::ClothingProto& clothing) {
    _clothing = clothing;
    _since = Loop().clock.realTime;
    _loading = Load();
}

void CharacterCreationPremiumPanel::Withdraw() {
    // Stopped first, or a late reply would slide the panel in again after it was withdrawn.
    _loading.Stop();
    Slide(false);
}

double CharacterCreationPremiumPanel::ViewTime() const { return Loop().clock.realTime - _since; }

Task<> CharacterCreationPremiumPanel::Load() {
    const auto reply = co_await _purchaseApi->GetStoreItems();
    const auto& items = reply->items();
    const auto item = std::ranges::find(items, _clothing.store_item_id(), &Npc::StoreItemProto::id);
    if (item == items.end()) {
        Closed.Run();
        co_return;
    }
    _price = Price(*item, Resource::GOLD);
    _name->SetTextKey(_clothing.title_loc_key().empty() ? _clothing.title() : _clothing.title_loc_key());
    _purchaseButton->SetText(Utils::FormatNumber(float(_price), 0));
    _hint->Show(Unaffordable());
    Slide(true);
}

bool CharacterCreationPremiumPanel::Unaffordable() const {
    // Having exactly the price is enough: 100 gold buys what costs 100.
    return Amount(_inventory->Balances(), Resource::GOLD) < _price;
}

Task<> CharacterCreationPremiumPanel::Purchase() {
    _hint->Show(Unaffordable());
    if (Unaffordable()) co_return;
    // A copy, since another Offer may replace _clothing during the wait, and both the check and
    // Bought must concern the piece that was paid for.
    const Gmt::ClothingProto clothing = _clothing;
    _purchaseButton->SetInteractable(false);
    _closeButton->SetInteractable(false);
    const auto reply = co_await _store->BuyGeneralItem(clothing.store_item_id());
    // Done before the outcome is looked at, so that the early return below leaves the buttons
    // usable.
    _purchaseButton->SetInteractable(true);
    _closeButton->SetInteractable(true);
    // Only the inventory knows whether it was bought: an answer may get lost.
    const auto& bought = _inventory->Held().Get<Inventory::PurchasedItemsProto>().purchased_items();
    if (!bought.contains(clothing.store_item_id())) co_return _deals->TellIfLost(reply);
    Slide(false);
    Bought.Run(clothing);
}

}  // namespace Orvex
