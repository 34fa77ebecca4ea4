#pragma once

#include <string>
#include <vector>

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class GameMasterTemplateUpdate;
class InventoryManager;
class PlayerInventoryUpdate;

// Which building cards the player may research or craft, and whether that can be paid for.
class CraftingUtility : public Service {
public:
    using Cards = std::vector<const Card::CardProto*>;

    // What the server offers for research now, the most common first. Until the deck of building cards is
    // open, that is the storehouse alone.
    Cards CurrentResearchableCards() const;
    std::vector<std::string> CurrentResearchableCardIds() const;
    // Can be crafted, the rarest first; with them those that the player merely owns.
    Cards ResearchedBuildingCards() const;
    Cards UnresearchedBuildingCards() const;

    uint32_t GetResearchRpCostForRarity(Rarity::Rarity rarity) const;
    bool CanResearchNextCard() const;
    bool CanCraftBuilding() const;

private:
    Inject<CardApi> _cardApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gameMaster;
};

}  // namespace Orvex
