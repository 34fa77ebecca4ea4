/*
 * Joins the store's items with the layout that says where they stand, and works out how each one
 * looks, what it costs and what it brings. Load has to finish first: Find and the offers read the
 * store's list, and CardsIn and CurrenciesIn read the loot packages fetched along with it.
 * OffersOf filters a section down to what can be had now, and SiblingsOf builds on it to find the
 * section around an item.
 */
#include "economy/shop/StoreOffers.h"

#include "economy/Goods.h"
#include "engine/core/Log.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "runtime/Epoch.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"
#include "services/inventory/StoreRules.h"

namespace Orvex {

using Npc::StoreItemProto;

// The first currency with a price above zero wins, in the order of this list. An item at 0 gold
// and 50 research points costs 50 research points; one without any price gives an empty charge,
// which callers take as free.
Charge ChargeOf(const StoreItemProto& item) {
    for (const auto type : {Resource::GOLD, Resource::RESEARCH_POINT, Resource::EXPLORER})
        if (const int amount = Price(item, type); amount > 0) return {GoodOf(type), amount};
    return {};
}

Task<bool> StoreOffers::Load(bool refresh) {
    // Both requests are made before either is awaited. Only the store's answer decides the result;
    // without loot packages, bundles merely have less to tell.
    const auto store = _store->GetStoreItems(refresh);
    const auto loot = _harvestApi->GetAllLootPackages();
    const auto items = co_await store;
    co_await loot;
    co_return items.Success();
}

// A store that answered with no items counts as not loaded.
bool StoreOffers::IsLoaded() const { return _store->StoreItems->items_size() > 0; }

const StoreItemProto* StoreOffers::Find(std::string_view itemId) const {
    return FindById(_store->StoreItems->items(), itemId);
}

std::optional<int64_t> StoreOffers::TimeLeft(const StoreItemProto& item) const {
    if (!item.availability_time_gate()) return std::nullopt;
    const auto until = SoldUntil(item, _inventory->Held().Get<Inventory::PlayerStatsProto>());
    // An item with a gate but no known end gets 0, which counts as over. With an end at 1000, a
    // clock at 940 gives 60 and one at 1010 gives -10.
    return until ? *until - Utils::Epoch::CurrentLong() : 0;
}

std::vector<StoreOffers::Offer> StoreOffers::OffersOf(const JsonStoreSection& section) const {
    std::vector<Offer> offers;
    for (const JsonStoreSectionItem& look : section.Items) {
        const StoreItemProto* item = look.Type == 1 ? Find(look.Id) : nullptr;
        // Skips entries that aren't store items, ids the store doesn't know, and repeats, of which
        // the first stays.
        if (!item || std::ranges::count(offers, item, &Offer::item)) continue;
        // No value means always sold, so 1 stands in for it to pass the test.
        if (TimeLeft(*item).value_or(1) > 0) offers.push_back({item, look});
    }
    return offers;
}

std::vector<StoreOffers::Offer> StoreOffers::SiblingsOf(const std::string& itemId) const {
    // The tabs live only as long as this loop, but each offer has its own copy of the look. The
    // first section that holds the item wins.
    for (const JsonStoreTab& tab : _layout->Read())
        for (const JsonStoreSection& section : tab.Sections) {
            auto offers = OffersOf(section);
            if (std::ranges::any_of(offers, [&](const Offer& offer) { return offer.item->id() == itemId; }))
                return offers;
        }
    const StoreItemProto* item = Find(itemId);
    // Also reached when the item's time is over, as OffersOf has left it out of its section; then
    // the result is empty.
    if (item && TimeLeft(*item).value_or(1) > 0) return {{item, {}}};
    return {};
}

std::vector<const Card::CardProto*> StoreOffers::CardsIn(const StoreItemProto& item) const {
    std::vector<const Card::CardProto*> cards;
    const auto add = [&](const auto& ids) {
        for (const std::string& id : ids)
            if (const auto* card = _cards->GetCardProtoById(id)) cards.push_back(card);
    };
    // Cards named by the item come before those of its loot package, and LookOf takes the first.
    // Unknown ids are dropped.
    add(item.items().dev_cards());
    if (const auto* loot = _harvestApi->FindLootPackage(item.items().lootpackage_id())) add(loot->card_id());
    return cards;
}
Resource::CurrencyProto StoreOffers::CurrenciesIn(const StoreItemProto& item) const {
    const auto* loot = _harvestApi->FindLootPackage(item.items().lootpackage_id());
    return loot ? loot->currencies() : Resource::CurrencyProto();
}

std::string StoreOffers::PictureOf(const JsonBundleDisplayItem& line) const {
    if (line.ScriptableImagePath == "StoreItem/ResetGardenTiles") return "pasture";
    const auto* card = _cards->GetCardProtoById(line.ScriptableImagePath);
    return card ? Orvex::LookOf(*card, *_buildings).picture : "gift";
}

// "treasure" is a model, "crate/icon" an icon. Without a picture of its own, an item looks like its card.
CardLook StoreOffers::LookOf(const StoreItemProto& item) const {
    std::string picture = item.image_url();
    if (picture.empty() && item.type() == StoreItemProto::CLEAR_PPP_TILES) picture = "pasture";
    const auto cards = CardsIn(item);
    // One card may stand for the item if the item names cards itself or if there is just one in
    // all. A loot package with three cards gets the gift instead.
    if (picture.empty() && !cards.empty() && (item.items().dev_cards_size() || cards.size() == 1)) {
        CardLook look = Orvex::LookOf(*cards[0], *_buildings);
        // The view must lead back to the store's item, not to the card whose picture it borrows.
        look.id = item.id();
        return look;
    }
    const bool isIcon = picture.empty() || picture.ends_with("/icon");
    return {.id = item.id(),
            .title = item.title_loc_key().empty() ? item.title() : item.title_loc_key(),
            .picture = picture.empty() ? "gift" : picture.substr(0, picture.find('/')),
            .style = isIcon ? "art symbol" : "art",
            .frame = item.special_offer() ? "frame isLegendary" : "frame isCommon"};
}

}  // namespace Orvex
