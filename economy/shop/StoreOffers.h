#pragma once

#include "economy/cards/CardView.h"
#include "economy/shop/ShopLayout.h"
#include "protocol/Forward.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

class CardApi;
class HarvestApi;
class PlayerInventoryUpdate;
class PurchaseApi;
struct Good;

// What an item of the store costs: one currency, or nothing.
struct Charge {
    const Good* good = nullptr;
    int amount = 0;
};
Charge ChargeOf(const Npc::StoreItemProto& item);

// The items of the store, as the shop's layout offers them.
class StoreOffers : public Service {
public:
    struct Offer {
        const Npc::StoreItemProto* item;  // until the store is asked anew
        JsonStoreSectionItem look;
    };

    Task<bool> Load(bool refresh = false);
    bool IsLoaded() const;
    const Npc::StoreItemProto* Find(std::string_view itemId) const;
    // Those of the section that can be had now.
    std::vector<Offer> OffersOf(const JsonStoreSection& section) const;
    // The section in which the item stands; only the item, when none has it.
    std::vector<Offer> SiblingsOf(const std::string& itemId) const;

    // In seconds; none for what is always sold.
    std::optional<int64_t> TimeLeft(const Npc::StoreItemProto& item) const;
    CardLook LookOf(const Npc::StoreItemProto& item) const;
    // That a bundle's line names: a card, or something of the store.
    std::string PictureOf(const JsonBundleDisplayItem& line) const;
    // What a bundle brings, when the layout doesn't say: cards and currencies.
    Resource::CurrencyProto CurrenciesIn(const Npc::StoreItemProto& item) const;
    std::vector<const Card::CardProto*> CardsIn(const Npc::StoreItemProto& item) const;

private:
    Inject<BuildingMappings> _buildings;
    Inject<CardApi> _cards;
    Inject<HarvestApi> _harvestApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PurchaseApi> _store;
    Inject<ShopLayout> _layout;
};

}  // namespace Orvex
