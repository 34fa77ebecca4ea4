/*
 * Tells the player which pocket of the backpack has no room for some loot, and leads to the shop
 * for more. FindFull matches what the loot brings against the pockets that are full; ShouldShow
 * lets others ask beforehand, as the inbox does before a claim, and OnOpen turns the same answer
 * into one message. The item chosen there is kept in _item for the shop button.
 */
#include "world/hud/LimitNotification.h"

#include "economy/EconomySignals.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/LootPackage.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<LimitNotification> kRow{kLimitNotification, {.behind = Behind::Screen}};

LimitNotification::Full LimitNotification::FindFull(Container& scope, const Loot::LootPackageProto& loot) {
    const auto& inventory = scope.Get<InventoryManager>();
    const auto& definitions = scope.Get<CardApi>();
    const auto researched = scope.Get<CraftingUtility>().ResearchedBuildingCards();
    bool hasGames = false, hasCards = false;
    for (const std::string& id : Loot::CardIds(loot)) {
        const Card::CardProto* card = definitions.GetCardProtoById(id);
        // Ids without a definition count for neither pocket.
        if (!card) continue;
        const bool isGame = card->minigame_type() != 0;
        hasGames |= isGame;
        // A card that is no mini-game counts only if it is among the researched building cards;
        // others do not make that pocket matter.
        hasCards |=
            !isGame && std::ranges::any_of(researched, [&](const auto* own) { return own->id() == id; });
    }
    // A pocket is reported only if it is full and the loot has something for it: full mini-games
    // do not matter to a package of ore.
    return {hasGames && inventory.MiniGameCardsFull(),
            Loot::MaxResourceCurrencyTotal(loot) >= 1 && inventory.ResourceCardsFull(),
            hasCards && inventory.DevCardsFull()};
}

bool LimitNotification::ShouldShow(Container& scope, const Loot::LootPackageProto& loot) {
    return FindFull(scope, loot).Count() > 0;
}

void LimitNotification::OnCreate() {
    OnTap(_okButton, &LimitNotification::GoBack);
    OnTap(_shopButton, [this] {
        GoBack();
        // Empty when several pockets are full, so the shop opens on the upgrades as a whole and
        // not on one item.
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
    // The order matters, as the first that applies is taken. With mini-games and cards both full,
    // Count() is 2 and the general message wins; with cards alone, the last one is reached.
    const Offer offers[] = {
        {full.Count() > 1, "Your backpack is full",
         "Several pockets are full. Make some room, or get a bigger backpack.", "", false},
        {full.games, "No room for mini-games", "Play a mini-game card, or get more room for them.",
         Known::ShopItems.RoomForGames, inventory.MiniGameCapacityCapped()},
        {full.resources, "No room for resources",
         "Build, trade or contribute, or get more room for resources.", Known::ShopItems.RoomForResources,
         inventory.ResourceCapacityCapped()},
        {full.cards, "No room for cards", "Build or salvage a card, or get more room for cards.",
         Known::ShopItems.RoomForCards, inventory.DevCardCapacityCapped()},
    };
    const auto offer = std::ranges::find(offers, true, &Offer::applies);
    if (offer == std::end(offers)) return;
    _title->SetTextKey(offer->title);
    _text->SetTextKey(offer->text);
    _item = offer->item;
    // No way to the shop when this pocket cannot grow further or the shop cannot be opened.
    _shopButton->Show(!offer->isCapped && CanOpen(*this, kIapShop));
}

}  // namespace Orvex
