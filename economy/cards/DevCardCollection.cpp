/*
 * Answers questions about the cards of a player by joining held items, the card catalogue and
 * research. Cards is the main path: FilterCards gathers one stack per card with its count, offered
 * cards are taken out for some filters, and SortCards orders the rest. Offered is shared by the
 * filters and by IsSalvageable, so both agree on what is up for research. Nothing is cached here,
 * so each call reads the inventory anew; the stacks point to cards that they don't own.
 */
#include "economy/cards/DevCardCollection.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/CardKinds.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/HexBuildingRpc.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"

namespace Orvex {

using Card::CardProto;
using Inventory::CardItemProto;

// Unless they are there from the login.
static bool IsOfKnownBuildings(DevCardFilter filter) {
    // The last test relies on the order of the enum: from CommonBuildingsWithTownHall on, each
    // filter stands for one rarity. A new filter of another kind has to go before it.
    return filter == DevCardFilter::Buildings || filter == DevCardFilter::BuildingsWithTownHall ||
           filter >= DevCardFilter::CommonBuildingsWithTownHall;
}

DevCardCollection::Stacks DevCardCollection::FilterCards(DevCardFilter filter) const {
    if (filter == DevCardFilter::Unidentified) return {};
    // Counted once, so that each stack needs only a lookup. The keys are views into the held
    // items, which must not change while this runs.
    std::unordered_map<std::string_view, int> held;
    for (const CardItemProto& item : _inventory->Held().All<CardItemProto>()) ++held[item.id()];
    Stacks stacks;
    const auto add = [&](const CardProto& card) {
        const auto count = held.find(card.id());
        // Known or offered cards may have no copy at all; they still get a stack, with 0.
        stacks.push_back({&card, count == held.end() ? 0 : count->second});
    };

    if (filter == DevCardFilter::Unlockable) {
        // Kept in the order of the offer; ids that the catalogue lacks are left out.
        for (const std::string& id : Offered())
            if (const CardProto* card = _cardApi->GetCardProtoById(id)) add(*card);
        return stacks;
    }
    if (IsOfKnownBuildings(filter)) {
        // The distance from the first rarity filter is the rarity itself: 0 for that one, 1 for
        // the next. Filters before it give a negative number, which lets every rarity through.
        const int rarity = int(filter) - int(DevCardFilter::CommonBuildingsWithTownHall);
        for (const CardProto* card : _crafting->ResearchedBuildingCards())
            if (rarity < 0 || card->rarity() == rarity) add(*card);
        return stacks;
    }
    std::unordered_set<std::string_view> seen;
    for (const CardItemProto& item : _inventory->Held().All<CardItemProto>()) {
        // Only the first copy of an id is looked up, so three copies make one stack with a count
        // of 3. Later copies and unknown cards both end up as null and are skipped.
        const CardProto* card =
            seen.insert(item.id()).second ? _cardApi->GetCardProtoById(item.id()) : nullptr;
        if (card && Fits(*card, filter)) add(*card);
    }
    return stacks;
}

bool DevCardCollection::Fits(const CardProto& card, DevCardFilter filter) const {
    // These two are listed under Special, and are therefore kept out of PersonalSettlement below.
    const bool isForMap = card.id() == Known::Cards.SoloSettlement || card.id() == Known::Cards.Garden;
    switch (filter) {
        case DevCardFilter::TownHall:
            return card.id() == Known::Cards.TownCenter;
        case DevCardFilter::Minigames:
            return card.minigame_type() != Card::UNSET_MINIGAME_TYPE;
        case DevCardFilter::Boosts:
            return card.type() == Card::MODIFIER_CARD;
        case DevCardFilter::TreasureMaps:
            return card.type() == Card::TREASURE_MAP;
        case DevCardFilter::Special:
            // Decided by the feature alone, before the general rule, which would let the garden
            // through at all times.
            if (card.id() == Known::Cards.Garden)
                return _gameMaster->IsFeatureEnabled(FeatureFlags::PERSONAL_PARK_PLAY);
            return isForMap || card.type() == Card::MODIFIER_CARD || KindOf(card).use == CardUse::Open;
        case DevCardFilter::PersonalSettlement:
            return card.type() == Card::PERSONAL_SETTLEMENT && !isForMap;
        default:
            // Filters without a rule of their own take whatever the player holds.
            return true;
    }
}

void DevCardCollection::SortCards(Stacks& cards, DevCardSort sort, DevCardSortDirection direction) const {
    // Left to itself, the alphabet runs from A on, while dates and rarities start with the newest
    // and the rarest.
    if (direction == DevCardSortDirection::UseDefault)
        direction = sort == DevCardSort::Alphabet ? DevCardSortDirection::Asc : DevCardSortDirection::Desc;
    const int sign = direction == DevCardSortDirection::Asc ? 1 : -1;
    if (sort == DevCardSort::Alphabet) {
        std::unordered_map<const CardProto*, std::string> titles;
        // Looked up once per card beforehand, as a sort compares each title many times.
        for (const CardStack& stack : cards) titles[stack.card] = _texts->GetTextByKey(TitleOf(*stack.card));
        std::ranges::stable_sort(cards, [&](const CardStack& a, const CardStack& b) {
            return Culture::Current().Compare(titles[a.card], titles[b.card]) * sign < 0;
        });
    } else if (sort == DevCardSort::Date) {
        std::ranges::stable_sort(cards, {}, [&](const CardStack& stack) {
            // Descending negates the time, so the newest has the smallest key. The sign doesn't
            // touch the second part: among cards of the same time the rarer comes first in both
            // directions.
            return std::pair(stack.card->creation_time() * sign, -stack.card->rarity());
        });
    } else {
        std::ranges::stable_sort(cards, {}, [&](const CardStack& stack) {
            // Rarities 3 and 1 become -3 and -1 when descending, so 3 leads. Equal ones follow the
            // title in the catalogue, not the translated one, and always upwards.
            return std::pair(stack.card->rarity() * sign, std::string_view(stack.card->title()));
        });
    }
}

DevCardCollection::Stacks DevCardCollection::Cards(DevCardFilter filter, DevCardSort sort,
                                                   DevCardSortDirection direction) const {
    Stacks cards = FilterCards(filter);
    // Returned before the sort, since the offer has an order of its own.
    if (filter == DevCardFilter::Unlockable) return cards;
    // With these filters a card on offer is left out even if the player holds it; it is found
    // under Unlockable. Boosts, minigames and special cards stay in their lists.
    if (IsOfKnownBuildings(filter) || filter == DevCardFilter::TownHall ||
        filter == DevCardFilter::TreasureMaps || filter == DevCardFilter::PersonalSettlement) {
        const auto offered = Offered();
        std::erase_if(cards,
                      [&](const CardStack& stack) { return std::ranges::count(offered, stack.card->id()); });
    }
    SortCards(cards, sort, direction);
    return cards;
}

bool DevCardCollection::HasRestriction(const CardProto& card, const BuildingRestriction& restriction) const {
    const Building::BuildingProto* building = _buildingApi->GetBuildingProto(card.building_id());
    // Cards that are no building, or whose building isn't known, are never restricted.
    if (card.building_id().empty() || !building) return false;
    return std::ranges::count(restriction.BlacklistedBuildingIds, building->id()) ||
           restriction.BuildingTier < building->tier();
}

std::vector<std::string> DevCardCollection::Offered() const {
    // The ids count only while there are current cards to research; otherwise the offer is empty.
    return _crafting->CurrentResearchableCards().empty() ? std::vector<std::string>()
                                                         : _crafting->CurrentResearchableCardIds();
}
int DevCardCollection::CountHeld(std::string_view cardId) const {
    // Each copy is an item of its own, so the number of items is the number of copies.
    return int(std::ranges::count(_inventory->Held().All<CardItemProto>(), cardId, &CardItemProto::id));
}
std::vector<std::string> DevCardCollection::UidsOf(std::string_view cardId, int count) const {
    std::vector<std::string> uids;
    for (const CardItemProto& item : _inventory->Held().All<CardItemProto>())
        if (item.id() == cardId) uids.push_back(item.uid());
    // Copies that stand last in the inventory are taken first: of a, b and c, a count of 2 gives c
    // and b.
    std::ranges::reverse(uids);
    // May return fewer than asked for, so callers have to check the size. A negative count turns
    // into a huge one and gives all.
    uids.resize(std::min(uids.size(), size_t(count)));
    return uids;
}

const CardProto* DevCardCollection::FabledHarvestCard(int difficulty) const {
    const auto& all = _gameMaster->FabledHarvestProperties().difficulty_rewards();
    const auto known = all.find(difficulty);
    // A difficulty without rewards has no card, and callers must be ready for null.
    if (known == all.end()) return nullptr;
    for (const auto& reward : known->second.rewards()) {
        // Only rewards for a full 100 percent are looked at; the others are passed over without a
        // search for their loot.
        const auto* loot =
            reward.min_percentage() == 100 ? _harvestApi->FindLootPackage(reward.loot_package_id()) : nullptr;
        if (!loot || loot->card_id().empty()) continue;
        std::string id = loot->card_id(0);
        if (const CardProto* card = _cardApi->GetCardProtoById(id)) return card;
        // The loot may name the card with a "_card" that the catalogue doesn't use, so the id is
        // tried as it stands and then without it. The search ends here either way, even if this
        // gives null.
        Utils::ReplaceAll(id, "_card", "");
        return _cardApi->GetCardProtoById(id);
    }
    return nullptr;
}

bool DevCardCollection::IsSalvageable(const CardProto& card) const {
    // The player must hold at least one copy, and a card still on offer for research can't be
    // salvaged, even if it is held.
    return !card.not_salvageable() && card.type() != Card::PERSONAL_SETTLEMENT && CountHeld(card.id()) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BACKPACK_SALVAGE) &&
           !std::ranges::count(Offered(), card.id());
}

}  // namespace Orvex
