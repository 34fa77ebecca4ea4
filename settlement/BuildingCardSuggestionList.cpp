/*
 * Sorts building cards into groups for one settlement and joins them into a single ranked list.
 * Refresh does this from the settlement model, the inventory, the card list and the crafting data.
 * IsCardValid and CardInInventory read the stored groups and so answer as of the last Refresh,
 * while the lookups of plots and constructed buildings read the model anew. Cards and plots are
 * handed out as plain pointers that the lists do not own.
 */
#include "settlement/BuildingCardSuggestionList.h"

#include "engine/text/Culture.h"
#include "guide/QuestChainController.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SuggestionAi.h"
#include "settlement/board/BoardRules.h"

namespace Orvex {

using Card::CardProto;
using Cards = BuildingCardSuggestionList::Cards;

// Card pointers are compared by address, not by id, so a copy of a card is not found.
static bool Has(const auto& list, const auto& value) { return std::ranges::count(list, value) > 0; }
// Keeps the order of both lists; since the growing list is searched, repeats within the added
// cards are dropped too.
static void AddNew(Cards& cards, const Cards& more) {
    for (const CardProto* card : more)
        if (!Has(cards, card)) cards.push_back(card);
}
static void SortByTitle(Cards& cards) {
    std::ranges::stable_sort(cards, [](const CardProto* a, const CardProto* b) {
        // Titles that compare greater come first, so the order runs backwards through the
        // alphabet.
        return Culture::Current().Compare(a->title(), b->title()) > 0;
    });
}

std::vector<std::string> BuildingCardSuggestionList::ConstructedBuildings() const {
    const FactionColor own = _model->PlayerFaction();
    std::vector<std::string> ids;
    // Without a faction of one's own every occupied plot counts. An id appears once for each plot
    // it stands on.
    for (const auto& [vertex, plot] : _model->Plots())
        if (!plot.building_id().empty() && (!own || plot.faction() == own)) ids.push_back(plot.building_id());
    // A shared settlement has its town center whether or not a plot names it.
    if (_model->Kind().isShared) ids.push_back(Known::Buildings.TownCenter);
    return ids;
}
Cards BuildingCardSuggestionList::ConstructedBuildingsCardProtos() const {
    const auto built = ConstructedBuildings();
    Cards cards;
    // Walking the card list rather than the buildings gives each card once, even if its building
    // stands on several plots.
    for (const CardProto& card : _cards->CardList())
        if (!card.building_id().empty() && Has(built, card.building_id())) cards.push_back(&card);
    return cards;
}

// A hometown takes some buildings, a solo settlement only what is common.
bool BuildingCardSuggestionList::FitsKind(const CardProto& card,
                                          const Building::BuildingProto* building) const {
    // A missing building is refused here, whereas the rule below reads only the card and can do
    // without one.
    if (_model->Type() == SettlementType::Golden)
        return building && building->available_in_personal_settlement();
    return !_model->Kind().isSmall ||
           (card.rarity() == Rarity::COMMON && card.type() != Card::TOWN_HALL_CARD);
}
Cards BuildingCardSuggestionList::FittingKind(const Cards& cards) const {
    if (!_model->Kind().isSmall) return cards;
    Cards fitting;
    for (const CardProto* card : cards)
        if (FitsKind(*card, nullptr)) fitting.push_back(card);
    return fitting;
}

// Has to run before the rest of Refresh, which adds to these groups and asks which cards are held.
// It starts from empty groups, so it can be called again.
void BuildingCardSuggestionList::SortHeldCards(const std::vector<std::string>& built) {
    _held.clear();
    _suggested.clear();
    _alreadyConstructed.clear();
    _tierTooLow.clear();
    for (const auto& item : _inventory->Held().All<Inventory::CardItemProto>()) {
        const CardProto* card = _cards->GetCardProtoById(item.id());
        const bool isForBuildings =
            card && (!card->building_id().empty() || card->type() == Card::TOWN_HALL_CARD);
        // Some cards are made for the hometown alone.
        const bool isForElsewhere =
            card && card->type() == Card::PERSONAL_SETTLEMENT && _model->Type() != SettlementType::Golden;
        // Several copies of a card count once. Whatever passes here is held, even if it then fits
        // none of the three groups.
        if (!isForBuildings || isForElsewhere || Has(_held, card)) continue;
        _held.push_back(card);
        const auto* building = _buildings->GetBuildingProto(card->building_id());
        if (!building || !FitsKind(*card, building)) continue;
        // The groups can overlap. With settlement tier 2, a building of tier 3 that does not stand
        // is only too high; if it stands, it is in both groups and still not suggested.
        const bool stands = Has(built, building->id()),
                   isTooHigh = building->tier() > _model->BuildingTierLevel();
        if (!stands && !isTooHigh) _suggested.push_back(card);
        if (stands) _alreadyConstructed.push_back(card);
        if (isTooHigh) _tierTooLow.push_back(card);
    }
    for (Cards* cards : {&_suggested, &_alreadyConstructed, &_tierTooLow}) SortByTitle(*cards);
}

// Until their first dice game newcomers build the monument, and nothing else.
bool BuildingCardSuggestionList::IsFirstLesson() const {
    using namespace MainTutorialSteps;
    const auto isDone = [this](const char* step) { return _inventoryManager->IsTutorialStepCompleted(step); };
    // The intro tutorial is enough by itself. Otherwise both steps must be open, so finishing
    // either one ends the lesson.
    return _model->IsIntroTutorial() ||
           (_model->Kind().isSmall && _quests->Version() == MainQuestVersion::V3 && !isDone(CORE_FTUE) &&
            !isDone(PLAY_DICE_MINIGAME));
}

void BuildingCardSuggestionList::Refresh() {
    const auto built = ConstructedBuildings();
    const Cards builtCards = ConstructedBuildingsCardProtos();
    SortHeldCards(built);
    // Adds buildings that stand although their card is not held, behind the sorted ones.
    AddNew(_alreadyConstructed, FittingKind(builtCards));
    const Cards researched = FittingKind(_crafting->ResearchedBuildingCards());
    _researchable = FittingKind(_crafting->CurrentResearchableCards());
    _noneCrafted.clear();
    for (const CardProto* card : researched)
        if (!Has(_held, card) && !Has(_noneCrafted, card)) _noneCrafted.push_back(card);

    // A solo settlement has room for the monument and two more.
    const auto isOther = [](const std::string& id) { return id != Known::Buildings.Monument; };
    // The monument is not counted: with it and one other building there is room left, with it and
    // two others there is none. Then only what stands is listed, without scores, though the groups
    // stay filled.
    if (_model->Kind().isSmall && std::ranges::count_if(built, isOther) >= 2) {
        _all = builtCards;
        return;
    }
    // The order of joining matters, because the sort at the end is stable and cards of equal score
    // stay as joined: suggestions first, then the rest.
    _all = _suggested;
    if (_model->Type() == SettlementType::Golden)
        AddNew(_all, _alreadyConstructed);
    else
        for (const Cards& cards : {_tierTooLow, _alreadyConstructed, _noneCrafted, researched, _researchable})
            AddNew(_all, cards);
    if (IsFirstLesson())
        std::erase_if(_all, [](const CardProto* card) { return card->id() != Known::Cards.Monument; });
    std::ranges::stable_sort(_all, std::greater(), [this](const CardProto* card) { return GetScore(*card); });
}

Cards BuildingCardSuggestionList::NotBuilt(const Cards& cards) const {
    const Cards built = ConstructedBuildingsCardProtos();
    Cards others;
    for (const CardProto* card : cards)
        if (!Has(built, card) && !Has(others, card)) others.push_back(card);
    return others;
}
// An index outside the list throws, a negative one too, as it turns into a huge size. Being in the
// list is not enough; the card must be among the suggested.
bool BuildingCardSuggestionList::IsCardValid(int index) const {
    return Has(_suggested, _all.at(size_t(index)));
}
bool BuildingCardSuggestionList::CardInInventory(const CardProto& card) const { return Has(_held, &card); }

// In a hometown, where nothing is suggested, by what the player can pay: a score of the resources in it.
int BuildingCardSuggestionList::GetScore(const CardProto& card) const {
    if (_model->Type() != SettlementType::Golden) return _suggestions->GetScore(card);
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    const auto &balances = _inventory->Balances(), &cost = card.cost().resource_bundle();
    if (building && building->tier() > _model->BuildingTierLevel()) return 0;
    // Starts at the largest value so that the first resource with a price sets it; resources that
    // cost nothing leave it alone.
    int sum = 0, times = std::numeric_limits<int>::max();
    for (const auto& [held, price] : {std::pair(balances.brick(), cost.brick()),
                                      {balances.grain(), cost.grain()},
                                      {balances.lumber(), cost.lumber()},
                                      {balances.ore(), cost.ore()},
                                      {balances.wool(), cost.wool()}}) {
        // One resource short makes the whole card score 0, without even the bonus for rarity.
        if (held < price) return 0;
        if (price > 0) times = std::min(times, held / price);
        sum += price;
    }
    // For a price of 2 brick and 1 ore with 5 and 3 held, the card can be paid min(2, 3) = 2
    // times, giving 2 * 3 = 6 plus five per step of rarity. A free card has sum 0 and gets only
    // the bonus, so the untouched maximum never enters the score.
    return (sum ? times * sum : 0) + 5 * int(card.rarity());
}

std::vector<const Rpc::BuildPlotProto*> BuildingCardSuggestionList::GetBuildPlots(
    const std::string& buildingId) const {
    const FactionColor own = _model->PlayerFaction();
    std::vector<const Rpc::BuildPlotProto*> plots;
    // An empty id is refused, or it would match every empty plot. The town center is found
    // whichever faction its plot carries.
    for (const auto& [vertex, plot] : _model->Plots())
        if (!buildingId.empty() && plot.building_id() == buildingId &&
            (!own || plot.faction() == own || buildingId == Known::Buildings.TownCenter))
            plots.push_back(&plot);
    return plots;
}
std::vector<const Rpc::BuildPlotProto*> BuildingCardSuggestionList::GetEmptyBuildPlots() const {
    std::vector<const Rpc::BuildPlotProto*> plots;
    for (const HexVertIndex& vertex : BoardRules::BuildableVerts(*_model))
        if (const auto* plot = _model->Plot(vertex)) plots.push_back(plot);
    return plots;
}
const CardProto* BuildingCardSuggestionList::GetCardProtoFromBuildPlotMatchingVertIndex(
    const HexVertIndex& vertex) const {
    const auto* plot = _model->Plot(vertex);
    // An empty plot must stop here, since its empty id would match the first card that has no
    // building.
    if (!plot || plot->building_id().empty()) return nullptr;
    for (const CardProto& card : _cards->CardList())
        if (card.building_id() == plot->building_id()) return &card;
    return nullptr;
}

}  // namespace Orvex
