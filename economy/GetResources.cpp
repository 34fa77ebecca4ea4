/*
 * Shows how many pieces a price still lacks and offers the ways to get them: a minigame, the shop,
 * the bank or a trade. OnOpen keeps the price, and Refresh works out everything from it and the
 * current inventory, again after each inventory update. Once nothing is missing, Refresh closes
 * the screen.
 */
#include "economy/GetResources.h"

#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "economy/cards/CardTakers.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"

namespace Orvex {

using Inventory::CardItemProto;

static const ShownBy<GetResources> kRow{kGetResources, {.behind = Behind::Screen}};

void GetResources::OnCreate() {
    _missing->ShowEmptyCardSlot = false;
    _missing->SetBackgroundDark = true;
    OnTap(_closeButton, &GetResources::GoBack);
    OnTap(_playButton, &GetResources::PlayMinigame);
    OnTap(_shopButton, [this] { Open(kIapShop, {"general:minigames"}); });
    OnTap(_bankButton, [this] { Fire(BankTradeSignal{}); });
    OnTap(_wendraButton, [this] { Fire(WendraTradeSignal{}); });
}

void GetResources::OnOpen(const Resource::CurrencyProto& cost) {
    _cost = cost;
    Refresh();
}

void GetResources::OnEnable() {
    On<InventoryApiUpdatedSignal>(&GetResources::Refresh);
    Fire(GetResourcesScreenOpenedSignal{});
    _inventory->RequestInventoryAndPoiCollection();  // also after a game or a trade
}
void GetResources::OnDestroy() { Fire(GetResourcesScreenClosedSignal{}); }

const CardItemProto* GetResources::BestMinigame() const {
    // The result points into the held inventory, so it is used at once and not stored. An item
    // whose card is unknown is passed over.
    for (const CardItemProto& item : _inventory->Held().All<CardItemProto>())
        if (const auto* card = _cards->GetCardProtoById(item.id()); card && card->minigame_type())
            return &item;
    return nullptr;
}

void GetResources::Refresh() {
    const bool isFull = _inventoryManager->ResourceCardsFull(), hasGame = BestMinigame();
    _playButton->Show(hasGame && !isFull && CardTaker::Of(CardUse::Play).IsThere(*this));
    // Shop and minigame exclude each other: the shop is offered to a player who holds no game.
    // With full resource cards the game button goes, while the shop button stays but can't be
    // tapped.
    _shopButton->Show(!hasGame && _gates->IsOpen(Gate::Shop));
    _shopButton->SetInteractable(!isFull);
    const bool isAtBank = IsHeard<BankTradeSignal>(*this);
    _bankButton->Show(isAtBank);
    // The bank goes first: where its trade is heard, this one stays hidden.
    _wendraButton->Show(!isAtBank && IsHeard<WendraTradeSignal>(*this) &&
                        _gameMaster->IsFeatureEnabled("WENDRA_TRADING_FEATURE"));
    _notice->Show(isFull);

    // An inventory update may come before OnOpen has set a price.
    if (!_cost) return;
    int missing = 0;
    for (const Good& good : PricedGoods()) {
        // Goods that don't come in pieces are left out, so a lack of them doesn't keep the screen
        // open.
        if (!IsInPieces(good.type)) continue;
        const int pieces =
            MissingPieces(Amount(*_cost, good.type), Amount(_inventory->Balances(), good.type));
        _missing->SetCost(good.type, pieces);
        missing += pieces;
    }
    if (missing == 0) Close();
}

void GetResources::PlayMinigame() {
    // Looked up again at the tap, since the inventory may have changed since the button was shown.
    if (const CardItemProto* game = BestMinigame()) CardTaker::Of(CardUse::Play).Take(*this, *game);
}

}  // namespace Orvex
