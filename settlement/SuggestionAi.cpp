/*
 * Keeps a ranking of what the player could do next in the open settlement. When the settlement or
 * the inventory changes, the cards the player owns are gathered into a hand, the rules turn board
 * and hand into a list, and that list is stored and announced by a signal. The lookups by card
 * read the stored list, so they are only as fresh as the last update. The second half puts the
 * same findings into the log as text, from a hand and a ranking made on the spot.
 */
#include "settlement/SuggestionAi.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementSignals.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {

void SuggestionAi::OnCreate() {
    On<SettlementUpdated>([this] { UpdateSuggestions(); });
    // The inventory can also change while no settlement is open, and then there is no board to
    // judge.
    On<InventoryApiUpdatedSignal>([this] {
        if (_model->IsOpen()) UpdateSuggestions();
    });
}

// Counts the held items with this card's id, so duplicates add up. A card whose building is
// unknown gets the largest int as its tier, so it can't pass for a low one, and 0 as its highest
// level.
SuggestionHand::Card SuggestionAi::Held(const Card::CardProto& card) const {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    return {.id = card.id(),
            .buildingId = card.building_id(),
            .rarity = int(card.rarity()),
            .owned = int(std::ranges::count(_inventory->Held().All<Inventory::CardItemProto>(), card.id(),
                                            &Inventory::CardItemProto::id)),
            .tier = building ? building->tier() : std::numeric_limits<int>::max(),
            .maxLevel = building ? building->max_level() : 0};
}

// In a solo settlement only common cards count. The town hall card gets a place of its own instead
// of joining the others; if several are held, the first in the order of CardApi stays.
SuggestionHand SuggestionAi::Hand() const {
    const bool isSolo = _model->Kind().isSmall;
    SuggestionHand hand{.balances = _inventory->Balances()};
    for (const Card::CardProto* card : _cards->BuildingAndTownCenterCards()) {
        if (card->type() == Card::PERSONAL_SETTLEMENT || (isSolo && card->rarity() != Rarity::COMMON))
            continue;
        const auto held = Held(*card);
        if (!held.owned) continue;
        if (card->type() != Card::TOWN_HALL_CARD)
            hand.cards.push_back(held);
        else if (!hand.townHall)
            hand.townHall = held;
    }
    // Without the timer service the settlement counts as not harvestable.
    hand.isHarvestable = _depleted && _depleted->IsHarvestable(PoiType::Settlement, _model->PoiId());
    return hand;
}

// The ranking is stored before the signal goes out, as the signal carries a reference to it and a
// listener may call GetScore meanwhile. The next update overwrites the list, so whoever needs it
// for longer has to copy it.
void SuggestionAi::UpdateSuggestions() {
    _ranking = Suggest(*_model, Hand());
    Fire(EvaluatedScoresSignal{_ranking});
}

SuggestionAiAction SuggestionAi::FabledHarvest() const {
    constexpr int kBeforeAll = 10'000;
    const MapEntity place = _objects ? _objects->GetMapEntity(_model->PoiId()) : nullptr;
    // Where the settlement isn't shared, the place is unknown or it has no such event, the action
    // goes back without a score being set.
    if (!_model->Kind().isShared || !place || !place->static_object().has_fabled_harvest())
        return {.Action = SuggestedAction::DoFabledHarvest};
    using Game = Inventory::JoinedFabledHarvestGameProto;
    const std::string& event = place->static_object().fabled_harvest().id();
    // The player's own record of this event decides: redeemed or fully complete gives 0, while any
    // other state, or no record at all, gives 10,000.
    const bool isOver = std::ranges::any_of(_inventory->Held().All<Game>(), [&](const Game& game) {
        return game.game_id() == event &&
               (game.state() == Game::REDEEMED || game.state() == Game::FULLY_COMPLETE);
    });
    return {.Action = SuggestedAction::DoFabledHarvest, .Score = isOver ? 0 : kBeforeAll};
}

const Card::CardProto* SuggestionAi::GetHighestScoringConstructableCard() const {
    // The ranking starts with the best, so the first match is the highest score. GetScore relies
    // on the same order.
    const auto best =
        std::ranges::find(_ranking, SuggestedAction::ConstructNewBuilding, &SuggestionAiAction::Action);
    return best == _ranking.end() ? nullptr : _cards->GetCardProtoById(best->CardId);
}
int SuggestionAi::GetScore(const Card::CardProto& card) const {
    const auto best = std::ranges::find(_ranking, card.id(), &SuggestionAiAction::CardId);
    return best == _ranking.end() ? kNoScore : best->Score;
}

// --- For developers

namespace {

// With the score {0}, the card {1} and its rarity {2}, the place {3} {4} {5}, the building's level {6} and
// its contributions {7} of {8}, and whether there is anything to do {9}.
struct SuggestionTexts {
    SuggestedAction action;
    const char *none, *best, *rule, *candidate;
};
// The last entry has neither rule nor candidate, so both are null: its action may pass through
// ToString, but not through the callback in DebugPrint, which reads them.
constexpr SuggestionTexts kTexts[] = {
    {SuggestedAction::ConstructNewBuilding, "No valid scores for Constructing a new building.",
     "Highest scoring action to Construct a new building : ({0}) , {1} , ({3}, {4}, {5})",
     "SAIRC_CanConstructNewBuilding", "({0}) , {1} , {2} , ({3}, {4}, {5})"},
    {SuggestedAction::UpgradeExistingBuilding, "No valid scores for Upgrading an existing building.",
     "Highest scoring action to Upgrade an existing building : ({0}) , {1} , ({3}, {4}, {5})",
     "SAIRC_CanContributeBuildingUpgrade", "({0}) , {1} , ({3}, {4}, {5}) , L:{6} , ({7} / {8})"},
    {SuggestedAction::UpgradeTownHall, "No valid scores for Upgrading the Town Hall.",
     "Highest scoring action to Upgrade the Town Hall : ({0})", "SAIRC_CanContributeTownHallUpgrade",
     "({0}) , {1}"},
    {SuggestedAction::GrowResourceTile, "No valid scores for Growing a Resource Tile.",
     "Highest scoring action to Grow a Resource Tile : ({0})", "SAIRC_CanContributeHexResource",
     "({0}) , ({3}, {4}, {5})"},
    {SuggestedAction::Harvest, "No valid scores for Harvesting.",
     "Highest scoring action to Harvest : ({0}) {9}", "SAIRC_CanHarvest", "({0}) , {9}"},
    {SuggestedAction::DoFabledHarvest, "No Fabled Harvest or not a community settlement",
     "Fabled Harvest OK"},
};
// The search result is used unchecked, so the action must have an entry in kTexts. Nothing has
// none, which is why ToString deals with it first.
const SuggestionTexts& TextsOf(SuggestedAction action) {
    return *std::ranges::find(kTexts, action, &SuggestionTexts::action);
}

}  // namespace

// The arguments must keep the order {0} to {9} described at SuggestionTexts. What an action lacks
// becomes an empty title, a common rarity or 0, so one call serves all the patterns.
std::string SuggestionAi::Describe(std::string_view pattern, const SuggestionAiAction& action) const {
    const auto* card = _cards->GetCardProtoById(action.CardId);
    const auto* plot = action.Plot ? _model->Plot(*action.Plot) : nullptr;
    // A plot goes before a tile and is shown by the tile it is stored with, without its side.
    const HexFaceIndex at = action.Plot ? StripToFace(*action.Plot) : action.Tile.value_or(HexFaceIndex());
    return Format(Culture::Invariant(), pattern, action.Score, card ? card->title() : "",
                  card ? card->rarity() : Rarity::COMMON, at.X, at.Y, at.Z, plot ? plot->level() : 0,
                  plot ? plot->contributed() : 0, plot ? plot->required_contributions() : 0,
                  action.AnyValidAction());
}

std::string SuggestionAi::ToString(const SuggestionAiAction& action) const {
    if (action.Action == SuggestedAction::Nothing) return "NULL : " + std::to_string(action.Score);
    const SuggestionTexts& texts = TextsOf(action.Action);
    return Describe(action.AnyValidAction() ? texts.best : texts.none, action);
}

void SuggestionAi::DebugPrint() const {
    const SuggestionHand hand = Hand();
    std::string cards = "Owned building cards:";
    for (const auto& card : hand.cards) cards += "\n" + _cards->GetCardProtoById(card.id)->title();
    Log::Info(cards);
    // Runs the rules again with a callback that sees the candidates for an action. The stored
    // ranking stays as it is and no signal is fired.
    const auto ranking = Suggest(*_model, hand, UsualSuggestions(), [this](auto action, auto found) {
        std::string text = std::string(TextsOf(action).rule) + " scoring:";
        std::vector<SuggestionAiAction> candidates(found.begin(), found.end());
        // Stable, so that candidates with equal scores keep the order in which they were found.
        std::ranges::stable_sort(candidates, std::greater(), &SuggestionAiAction::Score);
        for (const auto& candidate : candidates)
            text += "\n" + Describe(TextsOf(action).candidate, candidate);
        Log::Info(text);
    });
    for (const SuggestionAiAction& action : ranking) Log::Info(ToString(action));
    Log::Info(ToString(FabledHarvest()));
}

}  // namespace Orvex
