#pragma once

#include <string>
#include <vector>

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class CardApi;
class CraftingUtility;
class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryManager;
class PlayerInventoryUpdate;

enum class DevCardFilter {
    All,
    TownHall,
    Buildings,  // that are known
    BuildingsWithTownHall,
    Unidentified,
    Minigames,
    Boosts,
    TreasureMaps,
    Special,
    PersonalSettlement,
    Unlockable,
    CommonBuildingsWithTownHall,
    UncommonBuildingsWithTownHall,
    RareBuildingsWithTownHall,
    EpicBuildingsWithTownHall,
    LegendaryBuildingsWithTownHall
};
enum class DevCardSort { Alphabet, Rarity, Date, Best };
enum class DevCardSortDirection { UseDefault, Asc, Desc };

// What may not be chosen now: buildings above a tier, and some others.
struct BuildingRestriction {
    int BuildingTier;
    std::vector<std::string> BlacklistedBuildingIds = {};
};

// A card and how many copies of it the player holds.
struct CardStack {
    const Card::CardProto* card;
    int held;
};

// The player's cards, chosen and sorted, one for all copies.
class DevCardCollection : public Service {
public:
    using Stacks = std::vector<CardStack>;

    DevCardSort order = DevCardSort::Alphabet;  // that the player has chosen in the backpack

    // As lists show them: cards on offer for research stand in a list of their own, in its order.
    Stacks Cards(DevCardFilter filter, DevCardSort sort = DevCardSort::Rarity,
                 DevCardSortDirection direction = DevCardSortDirection::UseDefault) const;
    Stacks InOrder(DevCardFilter filter) const { return Cards(filter, order, DevCardSortDirection::Asc); }
    Stacks FilterCards(DevCardFilter filter) const;
    void SortCards(Stacks& cards, DevCardSort sort, DevCardSortDirection direction) const;
    bool HasRestriction(const Card::CardProto& card, const BuildingRestriction& restriction) const;

    // What can be researched, once that is open.
    std::vector<std::string> Offered() const;
    int CountHeld(std::string_view cardId) const;
    // The newest copy first; as many as asked for, or all there are.
    std::vector<std::string> UidsOf(std::string_view cardId, int count) const;

    // What a Fabled Harvest of that difficulty gives for all of its goal; null when the settings don't tell.
    const Card::CardProto* FabledHarvestCard(int difficulty) const;

    bool IsSalvageable(const Card::CardProto& card) const;

private:
    bool Fits(const Card::CardProto& card, DevCardFilter filter) const;

    Inject<BuildingApi> _buildingApi;
    Inject<CardApi> _cardApi;
    Inject<CraftingUtility> _crafting;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvestApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
