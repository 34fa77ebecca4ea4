/*
 * Ranks what the player could do next in a settlement. Suggest collects the player's buildings and
 * the empty plots into a Situation, then lets one function for each kind of action turn the
 * weights of its rules into scored candidates. The best candidate of each kind is kept, and the
 * kept ones are sorted by score. The kinds are scored in a fixed order, because the dice look at
 * the results for building and upgrading before them.
 */
#include "settlement/board/SuggestionRules.h"

#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/Currency.h"
#include "settlement/board/BoardRules.h"

namespace Orvex {

using enum SuggestedAction;
using OwnCard = SuggestionHand::Card;
using Actions = std::vector<SuggestionAiAction>;

// An empty plot goes before all; then what reaches its next level, then the dice.
std::span<const SuggestionRule> UsualSuggestions() {
    // Static, so the returned span stays valid after the call. Each weight is multiplied by its
    // own count and added to the base; negative ones push an action back the more cards are
    // missing or plots stand empty.
    static constexpr SuggestionRule kRules[] = {
        {.action = ConstructNewBuilding, .base = 1000, .rarity = 50, .owned = 10, .chance = 100},
        {.action = UpgradeExistingBuilding,
         .base = 300,
         .rarity = 50,
         .owned = 10,
         .needed = -10,
         .level = -5,
         .chance = 100,
         .canComplete = 400},
        {.action = UpgradeTownHall, .base = 320, .owned = 20, .needed = -10, .level = -5, .canComplete = 450},
        {.action = GrowResourceTile,
         .base = 250,
         .needed = -10,
         .openPlots = -15,
         .newPlots = 10,
         .affordable = 5,
         .canComplete = 300},
        {.action = Harvest, .base = 600, .buildings = 5},
    };
    return kRules;
}

namespace {

bool IsOwn(const SettlementModel& settlement, const auto& record) {
    return record.faction() == settlement.PlayerFaction();
}

// Of 36 throws of two dice.
int ThrowsFor(const Rpc::HexTileProto& tile) {
    // Counts the ways to throw a number: 7 gives 6, 8 gives 5, 2 and 12 give 1. A starting
    // resource or a tile without a number counts as yielding on every throw, and a number no two
    // dice can show yields 0.
    const int chit = tile.chit_value();
    if (tile.earn_method() == Rpc::STARTING_RESOURCE || chit == 0) return 36;
    return chit >= 2 && chit <= 12 ? 6 - std::abs(7 - chit) : 0;
}

// What is known before the first rule is asked.
struct Situation {
    // The order of the fields matters: the empty plots are worked out from the settlement, which
    // has to be set first. The actions before are a reference to the growing result in Suggest, so
    // each function sees what was scored ahead of it.
    const SettlementModel& settlement;
    const SuggestionHand& hand;
    const Actions& before;  // the actions scored so far
    std::vector<HexVertIndex> empty = BoardRules::BuildableVerts(settlement);
    std::vector<const Rpc::BuildPlotProto*> built = {};
};

// Falls below 0 when more was contributed than required.
int Missing(const auto& record) { return record.required_contributions() - record.contributed(); }

float ForCard(const SuggestionRule& rule, const OwnCard& card) {
    return float(rule.base) + float(card.rarity * rule.rarity) + float(card.owned * rule.owned);
}

void Construct(const Situation& now, const SuggestionRule& rule, Actions& found) {
    // In a small settlement, three standing buildings end the suggestions to construct. Otherwise
    // one suggestion per card is made there without naming a plot, so chance adds nothing to its
    // score.
    constexpr size_t kMostInSolo = 3;
    const bool isSolo = now.settlement.Kind().isSmall;
    if (isSolo && now.built.size() == kMostInSolo) return;
    // Elsewhere each empty plot is paired with each card, and without empty plots nothing is
    // found.
    std::vector<std::optional<HexVertIndex>> places(now.empty.begin(), now.empty.end());
    if (isSolo) places = {std::nullopt};
    for (const auto& place : places) {
        const float chance = place ? ChanceOf(now.settlement, *place) * float(rule.chance) : 0;
        for (const OwnCard& card : now.hand.cards) {
            const bool stands = std::ranges::count(now.built, card.buildingId,
                                                   [](const auto* plot) { return plot->building_id(); });
            // A building that already stands here isn't offered twice, nor one above the tier the
            // town hall allows.
            if (stands || card.tier > now.settlement.BuildingTierLevel()) continue;
            const float score = ForCard(rule, card) + float(int(now.empty.size()) * rule.openPlots) + chance;
            found.push_back(
                {.Action = ConstructNewBuilding, .Score = int(score), .CardId = card.id, .Plot = place});
        }
    }
}

void Upgrade(const Situation& now, const SuggestionRule& rule, Actions& found) {
    for (const Rpc::BuildPlotProto* plot : now.built) {
        // A building whose card isn't in the hand, or which is at the card's highest level, is
        // passed over.
        const auto card = std::ranges::find(now.hand.cards, plot->building_id(), &OwnCard::buildingId);
        if (card == now.hand.cards.end() || plot->level() >= card->maxLevel) continue;
        const int needed = Missing(*plot);
        const bool canComplete = card->owned > needed;
        // With the usual weights, rarity 1, 5 cards owned, 3 missing, level 2 and a chance of 6 in
        // 36 make 300 + 50 + 50 - 30 - 10 + 16.7 + 400, cut to 776.
        const float score = ForCard(rule, *card) + float(needed * rule.needed) +
                            float(plot->level() * rule.level) +
                            ChanceOf(now.settlement, plot->index()) * float(rule.chance) +
                            float(canComplete ? rule.canComplete : 0);
        found.push_back({.Action = UpgradeExistingBuilding,
                         .Score = int(score),
                         .CardId = card->id,
                         .Plot = plot->index(),
                         .CanCompleteUpgrade = canComplete});
    }
}

void ImproveTownHall(const Situation& now, const SuggestionRule& rule, Actions& found) {
    const auto& card = now.hand.townHall;
    const Rpc::TownHallProto& hall = now.settlement.TownHall();
    if (!card || hall.level() >= card->maxLevel) return;
    // Counts the player's purchased tiles that still lack cards; the rule's weight decides whether
    // they speak for the town hall.
    const auto growing = std::ranges::count_if(now.settlement.Tiles(), [&](const auto& entry) {
        const Rpc::HexTileProto& tile = entry.second;
        return tile.purchased() && IsOwn(now.settlement, tile) && Missing(tile) > 0;
    });
    const int needed = Missing(hall);
    const bool canComplete = card->owned > needed;
    // With the usual weights, 5 cards owned, 3 missing and level 2 make 320 - 30 + 100 - 10 + 450
    // = 830.
    const int score = rule.base + needed * rule.needed + card->owned * rule.owned +
                      hall.level() * rule.level + int(growing) * rule.growing +
                      (canComplete ? rule.canComplete : 0);
    found.push_back(
        {.Action = UpgradeTownHall, .Score = score, .CardId = card->id, .CanCompleteUpgrade = canComplete});
}

void GrowTile(const Situation& now, const SuggestionRule& rule, Actions& found) {
    const auto& balances = now.hand.balances;
    // The scarcest of the five resources sets the limit, and division drops any part of a card.
    // Below one whole card no tile is suggested.
    const int affordable =
        std::min({balances.brick(), balances.ore(), balances.wool(), balances.lumber(), balances.grain()}) /
        kPiecesPerCard;
    if (affordable < 1) return;
    for (const HexFaceIndex& face : BoardRules::PurchasableTiles(now.settlement)) {
        const auto [made, all] = BoardRules::ContributionsTo(now.settlement, face);
        // Counts the corners whose plot record belongs to the player, whether or not a building
        // stands there.
        const auto plots = std::ranges::count_if(Corners(face), [&](const HexVertIndex& corner) {
            const Rpc::BuildPlotProto* plot = now.settlement.Plot(corner);
            return plot && IsOwn(now.settlement, *plot);
        });
        const bool canComplete = affordable > all - made;
        // With the usual weights, 4 affordable cards, 2 of 5 contributed, 2 empty plots and 1 own
        // corner make 250 + 20 - 30 - 30 + 10 + 300 = 520.
        const int score = rule.base + affordable * rule.affordable + (all - made) * rule.needed +
                          int(now.empty.size()) * rule.openPlots + int(plots) * rule.newPlots +
                          (canComplete ? rule.canComplete : 0);
        found.push_back(
            {.Action = GrowResourceTile, .Score = score, .Tile = face, .CanCompleteUpgrade = canComplete});
    }
}

// The dice can wait while something can be built or brought to its next level.
void ThrowDice(const Situation& now, const SuggestionRule& rule, Actions& found) {
    if (!now.hand.isHarvestable) return;
    // Reads the best construction and the best upgrade, so both have to be scored earlier. An
    // upgrade that can't be completed yet doesn't hold the dice back.
    const bool waits = std::ranges::any_of(now.before, [](const SuggestionAiAction& action) {
        return action.Score >= 1 && (action.Action == ConstructNewBuilding ||
                                     (action.Action == UpgradeExistingBuilding && action.CanCompleteUpgrade));
    });
    found.push_back(
        {.Action = Harvest, .Score = waits ? 0 : rule.base + int(now.built.size()) * rule.buildings});
}

// In the order in which they are scored, which also decides between equals.
constexpr struct {
    SuggestedAction action;
    void (*evaluate)(const Situation&, const SuggestionRule&, Actions&);
    bool inSolo;
} kActions[] = {{ConstructNewBuilding, Construct, true},
                {UpgradeExistingBuilding, Upgrade, true},
                {Harvest, ThrowDice, true},
                {UpgradeTownHall, ImproveTownHall, false},
                {GrowResourceTile, GrowTile, false}};

}  // namespace

// Adds up the throws of the player's purchased tiles around the plot; others count nothing. Tiles
// with 6 and 9 give 5 + 4 = 9 throws, so 0.25. It is a sum rather than a probability and can
// exceed 1, as with a starting resource beside a numbered tile.
float ChanceOf(const SettlementModel& settlement, const HexVertIndex& plot) {
    int throws = 0;
    for (const HexFaceIndex& face : Touches(plot))
        if (const Rpc::HexTileProto* tile = settlement.Tile(face))
            if (tile->purchased() && IsOwn(settlement, *tile)) throws += ThrowsFor(*tile);
    return float(throws) / 36;
}

std::vector<SuggestionAiAction> Suggest(const SettlementModel& settlement, const SuggestionHand& hand,
                                        std::span<const SuggestionRule> rules,
                                        const SuggestionWitness& witness) {
    Actions best;
    Situation now{settlement, hand, best};
    // Keeps pointers into the settlement's own table, so the settlement must not change before the
    // ranking is done.
    for (const auto& [vertex, plot] : settlement.Plots())
        if (!plot.building_id().empty() && IsOwn(settlement, plot)) now.built.push_back(&plot);
    for (const auto& [action, evaluate, inSolo] : kActions) {
        if (settlement.Kind().isSmall && !inSolo) continue;
        Actions found;
        for (const SuggestionRule& rule : rules) {
            if (rule.action != action) continue;
            // Several rules may serve one action and compete in the same list. The witness gets
            // just the candidates this rule added, in a view that holds only during the call, as
            // the list may grow and move afterwards.
            const size_t before = found.size();
            evaluate(now, rule, found);
            if (witness) witness(action, std::span(found).subspan(before));
        }
        // Of equal scores the first found wins. An action without candidates still gets an entry
        // that names only the action.
        const auto first = std::ranges::max_element(found, {}, &SuggestionAiAction::Score);
        best.push_back(first == found.end() ? SuggestionAiAction{.Action = action} : *first);
    }
    // Sorted only after the loop, as the scoring functions read this list while it grows.
    std::ranges::stable_sort(best, std::greater(), &SuggestionAiAction::Score);
    return best;
}

}  // namespace Orvex
