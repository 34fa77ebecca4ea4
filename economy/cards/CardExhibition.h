#pragma once

#include "economy/Showcase.h"
#include "economy/cards/CardDeals.h"
#include "economy/cards/DevCardCollection.h"
#include "services/inventory/CraftingUtility.h"

namespace Orvex {

class BuildingApi;
class CardApi;
class GameMasterTemplateUpdate;
class InventoryManager;

// What a building does at its first level, a line each.
std::vector<Exhibit::Fact> EffectsOf(const Building::BuildingProto& building, const IEffectTexts& texts);

// Cards one by one, known by their ids.
class CardExhibition : public Exhibition {
public:
    void Fill(CardView& view, const std::string& id) override;
    Exhibit Tell(const std::string& id) override;
    std::string CardOf(const std::string& id) const override;
    Task<BasePlatformApiResponse> ActAside(const std::string& id) override {
        return _cardDeals->Salvage(_collection->UidsOf(id, 1));
    }

protected:
    // An empty one, should the server no longer have it.
    virtual const Card::CardProto& Find(const std::string& id) const;
    void OfferSalvage(Exhibit& exhibit, const Card::CardProto& card) const;
    // A card that has worked.
    static Task<> Nod(CardView& view);
    // Plays on the card in the middle, if that is still there when the server has agreed.
    CardDeals::Celebrate OnMiddle(std::function<Task<>(CardView& view)> play) const;

    Inject<CardApi> _cards;
    Inject<CardDeals> _cardDeals;
    Inject<CraftingUtility> _crafting;
    Inject<DevCardCollection> _collection;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
};

// Cards that become buildings, with what these do.
class BuildingExhibition : public CardExhibition {
public:
    Task<bool> Prepare(const Showing& at) override;
    std::vector<std::string> Gather(const std::string& id) override;
    Exhibit Tell(const std::string& id) override;

protected:
    virtual CraftingUtility::Cards List() const = 0;
    std::vector<std::string> _only;

private:
    Inject<BuildingApi> _buildings;
};

}  // namespace Orvex
