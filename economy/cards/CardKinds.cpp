/*
 * Answers what a card is, what can be done with it and how it looks, from its type, id, rarity and
 * boost. Most answers come from fixed tables, some of them indexed directly by a number, so the
 * order of their entries carries meaning. Nothing here changes a card or the inventory.
 */
#include "economy/cards/CardKinds.h"

#include "economy/Goods.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/InventoryManager.h"

namespace Orvex {

using namespace Card;

// A row with an id has to stand before any row of the same type without one, which would catch its
// card first. The building row must stay last, because KindOf falls back on it.
static constexpr CardKind kKinds[] = {
    {PERSONAL_SETTLEMENT, Known::Cards.Hometown, CardTab::Special, CardUse::Place, "hallYellow", "art",
     "Golden settlement"},
    {PERSONAL_SETTLEMENT, Known::Cards.SoloSettlement, CardTab::Special, CardUse::Place, "cottage", "art",
     "Settlement"},
    {PERSONAL_SETTLEMENT, Known::Cards.Garden, CardTab::Special, CardUse::Place, "pasture", "art", "Garden"},
    {MINIGAME_CARD, nullptr, CardTab::Games, CardUse::Play, "", "art", "Dice game"},
    {MODIFIER_CARD, nullptr, CardTab::Special, CardUse::Boost, "boost", "art symbol", "Boost"},
    {TREASURE_MAP, nullptr, CardTab::Special, CardUse::Open, "map", "art symbol", "Treasure map"},
    {TEAM_CHANGE, nullptr, CardTab::Special, CardUse::Open, "flag", "art symbol", "Team"},
    {EXPLORER_POINTS_CARD, nullptr, CardTab::Special, CardUse::Open, "explorerPoint", "art symbol", "Points"},
    {UNSET_CARD_TYPE, nullptr, CardTab::Buildings, CardUse::Build, "", "art", "Building"},
};

const CardKind& KindOf(const CardProto& card) {
    // A null id fits all cards of the type. A personal settlement with none of the three ids fits
    // no row and so ends up as a building.
    for (const CardKind& kind : kKinds)
        if (kind.type == card.type() && (!kind.id || card.id() == kind.id)) return kind;
    return std::end(kKinds)[-1];
}

bool IsCrafted(const CardProto& card) {
    // A town hall card counts even without a building id, while a personal settlement doesn't
    // count even with one.
    return (!card.building_id().empty() || card.type() == TOWN_HALL_CARD) &&
           card.type() != PERSONAL_SETTLEMENT;
}

bool IsMove(const CardProto& card, const InventoryManager& held) {
    // Each card is checked against its own kind of settlement: holding a solo settlement doesn't
    // make the Hometown card a move.
    return (card.id() == Known::Cards.SoloSettlement && held.HasSoloSettlement()) ||
           (card.id() == Known::Cards.Hometown && held.HasPersonalSettlement());
}

const char* UseText(CardUse use) {
    // Indexed by the value of CardUse, so the texts must keep the order of that enum, and a new
    // use needs a text here.
    static constexpr const char* kTexts[] = {"Build", "Play", "Start boost", "Place", "Open"};
    return kTexts[int(use)];
}

const std::string& TitleOf(const CardProto& card) {
    return card.title_loc_key().empty() ? card.title() : card.title_loc_key();
}

std::string MarkOf(const CardProto& card) {
    static const std::map<int, const char*> kBoosts = {{Modifier::PLENTIFUL_HARVEST, "harvest"},
                                                       {Modifier::PRODUCTIVITY, "hourglass"},
                                                       {Modifier::CHIT_WILDCARD, "spark"},
                                                       {Modifier::SETTLEMENT_DICE_COOLDOWN, "dice5"},
                                                       {Modifier::PLAYER_SCROLLS, "scroll"},
                                                       {Modifier::SCOUT, "eye"},
                                                       {Modifier::DOUBLE_XP, "xp"},
                                                       {Modifier::PARK_HARVEST, "grow"}};
    // Boosts go first; the game is looked at only if the modifier isn't in the table. A card with
    // neither gets an empty mark.
    if (const auto boost = kBoosts.find(card.modifier_type()); boost != kBoosts.end()) return boost->second;
    const Good* game = GoodOf(MinigameResource(card.minigame_type()));
    return game ? game->icon : "";
}

std::string FrameOf(const CardProto& card) {
    static constexpr const char* kFrames[] = {"isCommon", "isUncommon", "isRare", "isEpic", "isLegendary"};
    // Being fabled outranks the rarity, which is then ignored.
    if (card.type() == Card::FABLED_CARD) return "frame isFabled";
    // The clamp keeps the index within the five names: a rarity of 7 gets isLegendary, a negative
    // one isCommon.
    return std::string("frame ") + kFrames[std::clamp<int>(card.rarity(), 0, 4)];
}
std::string RankOf(const CardProto& card) {
    // Ranks count from 1: rarity 0 gives rank1, and 4 or more gives rank5.
    return "rank" + std::to_string(std::clamp<int>(card.rarity(), 0, 4) + 1);
}

}  // namespace Orvex
