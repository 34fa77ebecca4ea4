#include "world/hud/LimitNotification.h"

#include "economy/EconomySignals.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<LimitNotification> kRow{kLimitNotification, {.behind = Behind::Screen}};

LimitNotification::Full LimitNotification::FindFull(Container& scope, const Loot::LootPackageProto& loot) {
    const auto& inventory = scope.Get<InventoryManager>();
    const auto& definitions = scope.Get<CardApi>();
    const auto researched = scope.Get<CraftingUtility>().ResearchedBuildingCards();
    bool hasGames = false, hasCards = false;
    for (const std::string& id : loot.card_id()) {
        const Card::CardProto* card = definitions.GetCardProtoById(id);
        if (!card) continue;
        const bool isGame = card->minigame_type() != 0;
        hasGames |= isGame;
        hasCards |=
            !isGame && std::ranges::any_of(researched, [&](const auto* own) { return own->id() == id; });
    }
    return {hasGames && inventory.MiniGameCardsFull(),
            ResourceTotal(loot.currencies()) >= 1 && inventory.ResourceCardsFull(),
            hasCards && inventory.DevCardsFull()};
}

bool LimitNotification::ShouldShow(Container& scope, const Loot::LootPackageProto& loot) {
    return FindFull(scope, loot).Count() > 0;
}

void LimitNotification::OnCreate() {
    OnTap(_okButton, &LimitNotification::GoBack);
    OnTap(_shopButton, [this] {
        GoBack();
        if (_item.empty())
            Open(kIapShop, {"Backpack Upgrades"});
        else
            Open(kIapShopDetail, {_item});
    });
}

void LimitNotification::OnOpen(const Loot::LootPackageProto& loot) {
    const Full full = FindFull(Scope(), loot);
    const auto& inventory = Scope().Get<InventoryManager>();
    struct Offer {
        bool applies;
        const char *title, *text, *item;
        bool isCapped;
    };
    const Offer offers[] = {
        {full.Count() > 1, "A5E37E5019CDF07B8ED70DE0F22FE68A", "AE6B19C7DB28227148696334A103E8DB", "", false},
        {full.games, "9F4C3E9506A8DFCA27CA21CF42E9D0A9", "5C897195507DCDAE04EF201CBF2B1187", "abb8f050",
         inventory.MiniGameCapacityCapped()},
        {full.resources, "327A8C4678C0056D862006070CDF7CDF", "0A6070D3723170A239C5A6E73BC02B4E", "84013af5",
         inventory.ResourceCapacityCapped()},
        {full.cards, "D91FD1FA1328C0AE94FEE514D0AFBA26", "C88F251087DB3E8E0A1003EBF706D7CD", "74085607",
         inventory.DevCardCapacityCapped()},
    };
    const auto offer = std::ranges::find(offers, true, &Offer::applies);
    if (offer == std::end(offers)) return;
    _title->SetTextKey(offer->title);
    _text->SetTextKey(offer->text);
    _item = offer->item;
    _shopButton->Show(!offer->isCapped && CanOpen(*this, kIapShop));
}

}  // namespace Orvex
