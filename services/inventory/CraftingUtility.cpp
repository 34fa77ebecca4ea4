/*
 * Works out which cards can be researched or crafted by joining the card definitions with the
 * player's stats, balances and feature flags. CardApi supplies the cards, so the lists stay empty
 * until its definitions have come, and they point into its list. CanResearchNextCard and
 * CanCraftBuilding build on those lists and compare costs with the current balances. Nothing is
 * cached, so each call sees the inventory as it is then.
 */
#include "services/inventory/CraftingUtility.h"

#include "engine/text/Culture.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Card::CardProto;

static bool IsBuilding(const CardProto& card) {
    return !card.building_id().empty() || card.type() == Card::TOWN_HALL_CARD;
}

std::vector<std::string> CraftingUtility::CurrentResearchableCardIds() const {
    const auto& offered = _inventory->Held().Get<Inventory::PlayerStatsProto>().unlockable_cards();
    std::vector<std::string> ids(offered.begin(), offered.end());
    // This narrows the offer and adds nothing to it: if the server does not offer the storehouse,
    // the result is empty.
    if (!_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BUILDING_CARDS_DECK))
        std::erase_if(ids, [](const std::string& id) { return id != Known::Cards.StoreHouse; });
    return ids;
}

CraftingUtility::Cards CraftingUtility::CurrentResearchableCards() const {
    Cards cards;
    // Either feature is enough to go on. With the unlock tab but no deck, the ids below come down
    // to the storehouse.
    if (!_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BUILDING_CARDS_DECK) &&
        !_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BACKPACK_UNLOCK_TAB))
        return cards;
    const auto ids = CurrentResearchableCardIds();
    // An offered id without a definition drops out here, so this list can be shorter than that of
    // the ids.
    for (const CardProto& card : _cardApi->CardList())
        if (std::ranges::count(ids, card.id())) cards.push_back(&card);
    // CanResearchNextCard takes the first card as the next one, so this order also decides whose
    // cost is checked.
    std::ranges::stable_sort(cards, [](const CardProto* a, const CardProto* b) {
        if (a->rarity() != b->rarity()) return a->rarity() < b->rarity();
        return Culture::Current().Compare(a->title(), b->title()) < 0;
    });
    return cards;
}

CraftingUtility::Cards CraftingUtility::ResearchedBuildingCards() const {
    Cards cards;
    // A researched card counts whether or not it is a building; one that is merely held must be a
    // building or a town hall.
    for (const CardProto& card : _cardApi->CardList())
        if (_inventoryManager->IsCardResearched(card.id()) ||
            (IsBuilding(card) && _inventoryManager->HasCardInInventory(card)))
            cards.push_back(&card);
    // Negating the rarity puts the highest first while titles still ascend. Titles compare as
    // plain strings here, not by culture as in CurrentResearchableCards.
    std::ranges::stable_sort(cards, {},
                             [](const CardProto* card) { return std::pair(-card->rarity(), card->title()); });
    return cards;
}

CraftingUtility::Cards CraftingUtility::UnresearchedBuildingCards() const {
    Cards cards = _cardApi->BuildingAndTownCenterCards();
    std::erase_if(cards,
                  [&](const CardProto* card) { return _inventoryManager->IsCardResearched(card->id()); });
    return cards;
}

uint32_t CraftingUtility::GetResearchRpCostForRarity(Rarity::Rarity rarity) const {
    switch (rarity) {
        case Rarity::UNCOMMON:
            return _gameMaster->ResearchCardRpCostUncommon();
        case Rarity::RARE:
            return _gameMaster->ResearchCardRpCostRare();
        case Rarity::EPIC:
            return _gameMaster->ResearchCardRpCostEpic();
        case Rarity::LEGENDARY:
            return _gameMaster->ResearchCardRpCostLegendary();
        // Common cards land here, and so does any rarity not named above.
        default:
            return _gameMaster->ResearchCardRpCostCommon();
    }
}

bool CraftingUtility::CanResearchNextCard() const {
    const Cards cards = CurrentResearchableCards();
    // The emptiness test guards cards[0]. The comparison works across signed and unsigned types,
    // so a negative balance would not pass as a huge one. Later cards are not tried if the first
    // costs too much.
    return !cards.empty() && std::cmp_greater_equal(_inventory->Balances().research(),
                                                    GetResearchRpCostForRarity(cards[0]->rarity()));
}

bool CraftingUtility::CanCraftBuilding() const {
    // One card whose resource bundle the balances cover at least once is enough.
    return std::ranges::any_of(ResearchedBuildingCards(), [&](const CardProto* card) {
        return MaxContributionsPossibleForRecipe(_inventory->Balances(), card->cost().resource_bundle()) > 0;
    });
}

}  // namespace Orvex
