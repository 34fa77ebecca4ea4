/*
 * Puts a quest objective into words, captions, icons and counts for the player. Most answers come
 * from two tables, one with a row for each kind of objective and one for collected resources, and
 * the more special source is asked before the general one. Amounts and the choice between one and
 * many rest on the goal that ProgressOf gives, so all texts speak of the same number. Nothing is
 * stored between calls. A kind without a row still works, with the server's description as its
 * text and a plain target as its icon.
 */
#include "quests/QuestObjectives.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "engine/paint/Sprite.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "runtime/data/ProtoUtils.h"
#include "services/inventory/Currency.h"

namespace Orvex {

using Quest::QuestObjectiveProto;

namespace {

// {0} is the goal, as the player reads it.
struct Kind {
    // Compared with the case of the protobuf oneof to find the row.
    QuestObjectiveProto::ObjectiveCase type;
    // Texts that a row leaves out fall back in order: without `one`, the text for many serves for
    // a single thing too, as with "Build {0} Roads". A row with only an icon has empty texts,
    // which makes TextOf take the server's description.
    const char *icon, *many = "", *one = many, *caption = "";
};
// The search stops at the first match, so a second row for the same kind would never be used. {1}
// is the building tier and has a meaning only in the row for started buildings.
constexpr Kind kKinds[] = {
    {QuestObjectiveProto::kWalkObjective, "walk", "Walk {0} paces", "Walk {0} paces", "Paces"},
    {QuestObjectiveProto::kUncoverSettlementsObjective, "house", "Discover {0} settlements",
     "Discover a settlement", "Discoveries"},
    {QuestObjectiveProto::kMinigamesPlayedObjective, "dice5", "Play {0} mini-games", "Play a mini-game",
     "Mini-games"},
    {QuestObjectiveProto::kResourcesCollectedObjective, "crate"},
    {QuestObjectiveProto::kVisitedSettlementsObjective, "house", "Visit {0} settlements",
     "Visit a settlement", "Visits"},
    {QuestObjectiveProto::kUncoverResourceCentersObjective, "harvest", "Discover {0} resource centers",
     "Discover a resource center", "<b>Discover resource center</b>"},
    {QuestObjectiveProto::kContributeBuildingsObjective, "hammer", "Contribute to {0} buildings",
     "Contribute to a building", "Contribute"},
    {QuestObjectiveProto::kContributeTownCentersObjective, "townHall", "Contribute to {0} town centers",
     "Contribute to a town center", "Contribute"},
    {QuestObjectiveProto::kTradeWithNpcsObjective, "trade", "Trade with {0} characters",
     "Trade with a character", "Trades"},
    {QuestObjectiveProto::kReceiveLootPackagesObjective, "gift", "Open {0} reward boxes", "Open a reward box",
     "Boxes"},
    {QuestObjectiveProto::kBuildPersonalSettlementsObjective, "townHall", "Found {0} hometowns",
     "Found your hometown", "Hometowns"},
    {QuestObjectiveProto::kCollectParkPlayTokensObjective, "park", "Collect {0} park tokens",
     "Collect a park token", "Tokens"},
    {QuestObjectiveProto::kBuildRoadsObjective, "road", "Build {0} Roads"},
    {QuestObjectiveProto::kSpendGoldObjective, "coin", "Spend {0} gold"},
    {QuestObjectiveProto::kStartBuildingsObjective, "hammer", "Start {0} buildings of tier {1}",
     "Start a building of tier {1}"},
    {QuestObjectiveProto::kReachFriendshipLevelWithNpcsObjective, "heart", "Meet new characters",
     "Meet a new character"},
    {QuestObjectiveProto::kJoinGuildsObjective, "shield", "Join {0} guilds", "Join a guild"},
    {QuestObjectiveProto::kPlaceOutpostsObjective, "outpost", "Place {0} outposts", "Place an outpost"},
    {QuestObjectiveProto::kPlaySeasonsObjective, "medal", "Play {0} seasons", "Play a season"},
    {QuestObjectiveProto::kEarnPersonalVictoryPointsObjective, "vp", "Earn {0} victory points",
     "Earn a victory point"},
    {QuestObjectiveProto::kStartAnyBuildingsObjective, "hammer", "Start {0} buildings", "Start a building"},
    {QuestObjectiveProto::kContributeResourcesObjective, "crate", "Contribute {0} resources",
     "Contribute a resource"},
    {QuestObjectiveProto::kCompleteQuestObjective, "quest", "Complete {0} quests", "Complete a quest"},
    {QuestObjectiveProto::kPlayDiceTossMinigamesObjective, "dice5", "Play {0} dice games",
     "Play a dice game"},
    {QuestObjectiveProto::kPlayResourceMinigamesObjective, "dice5", "Play {0} resource games",
     "Play a resource game"},
    {QuestObjectiveProto::kBecomeMayorObjective, "crown", "Become mayor of {0} settlements",
     "Become mayor of a settlement"},
    {QuestObjectiveProto::kUncoverPoisObjective, "location", "Discover {0} places", "Discover a place",
     "Places"},
    {QuestObjectiveProto::kThrowGoldDiceObjective, "coin", "Throw {0} golden dice"},
    {QuestObjectiveProto::kCompleteTreasureMapsObjective, "map", "Complete {0} treasure maps",
     "Complete {0} treasure map"},
    {QuestObjectiveProto::kSpendResearchPointObjective, "researchPoint", "Spend {0} research points",
     "Spend a research point"},
    {QuestObjectiveProto::kStartUpgradeBuildingsObjective, "upgrade", "Start {0} upgrades",
     "Start an upgrade"},
    {QuestObjectiveProto::kContributeResourcesToTownCenterObjective, "townHall",
     "Contribute {0} resources to town centers"},
    {QuestObjectiveProto::kContributeResourcesToRevealTileObjective, "addTile",
     "Contribute {0} resources to new tiles"},
    {QuestObjectiveProto::kSalvageCardsObjective, "crate", "Salvage {0} cards", "Salvage a card"},
    {QuestObjectiveProto::kWinPrivateGamesObjective, "trophy", "Win {0} Private Games",
     "Win {0} Private Game"},
    {QuestObjectiveProto::kWinSeasonObjective, "trophy", "Win {0} seasons", "Win a season"},
    {QuestObjectiveProto::kCollectResearchScrollObjective, "scroll"},
    {QuestObjectiveProto::kRevealMapObjectObjective, "grow", "Uncover {0} map objects",
     "Uncover a map object"},
    {QuestObjectiveProto::kTradeWithBankObjective, "trade"},
    {QuestObjectiveProto::kCompleteTutorialObjective, "help"},
    {QuestObjectiveProto::kPlacePppTilesObjective, "park"},
    {QuestObjectiveProto::kScoreVpObjective, "vp"},
    {QuestObjectiveProto::kCraftCardObjective, "craft"},
    {QuestObjectiveProto::kUnlockCardObjective, "research"},
    {QuestObjectiveProto::kBuildSoloSettlementsObjective, "house"},
    {QuestObjectiveProto::kHarvestPoisObjective, "harvest"},
    {QuestObjectiveProto::kUnlockAchievementsObjective, "badge"},
    {QuestObjectiveProto::kCollectParkPlayTilesObjective, "park"},
    {QuestObjectiveProto::kPlayCardsObjective, "cards"},
    {QuestObjectiveProto::kSpendExplorerPointsObjective, "explorerPoint"},
    {QuestObjectiveProto::kPurchaseStoreItemsObjective, "shop"},
    {QuestObjectiveProto::kPurchaseTilesObjective, "addTile"},
    {QuestObjectiveProto::kCompletedTradesObjective, "trade", "Complete {0} trades", "Complete a trade",
     "Trades"},
    {QuestObjectiveProto::kCompletedFabledHarvestObjective, "eventTicket"},
};

// {1} is the icon.
constexpr struct {
    // These rows go before the general row for collected resources, which has only an icon. A
    // resource that is missing here therefore gets its text from the server.
    Resource::ResourceType type;
    // The text for one may leave out the number, as in "Collect {1}grain". Gold keeps {0} in both,
    // and the totem rows do without the icon; unused arguments do no harm.
    const char *many, *one, *caption;
} kCollected[] = {
    {Resource::GRAIN, "Collect {0} {1}grain", "Collect {1}grain", "Grain"},
    {Resource::LUMBER, "Collect {0} {1}lumber", "Collect {1}lumber", "Lumber"},
    {Resource::WOOL, "Collect {0} {1}wool", "Collect {1}wool", "Wool"},
    {Resource::BRICK, "Collect {0} {1}bricks", "Collect a {1}brick", "Bricks"},
    {Resource::ORE, "Collect {0} {1}ore", "Collect {1}ore", "Ore"},
    {Resource::RESEARCH_POINT, "Collect {0} {1}research points", "Collect a {1}research point", "Research"},
    {Resource::GOLD, "Collect {0} {1}gold", "Collect {0} {1}gold", "Gold"},
    {Resource::TOTEM, "Collect {0} totem tokens", "Collect a totem token", "Totem tokens"},
};
// Doesn't ask for the kind first. For other kinds protobuf hands out a default message, so the
// search runs with the default value of the enum. That value must not get a row, or every other
// kind of objective would take on its words.
const auto* CollectedBy(const QuestObjectiveProto& objective) {
    const auto* row = std::ranges::find_if(kCollected, [&](const auto& good) {
        return good.type == objective.resources_collected_objective().resource_type();
    });
    return row == std::end(kCollected) ? nullptr : row;
}

// Null for a kind without a row and for an objective in which nothing is set. Callers have to
// check.
const Kind* KindOf(const QuestObjectiveProto& objective) {
    const auto* kind = std::ranges::find(kKinds, objective.objective_case(), &Kind::type);
    return kind == std::end(kKinds) ? nullptr : kind;
}

// Here the kind is checked, so that an objective of another kind can't pick up the icon of a
// resource by its default value.
const Good* CollectedGood(const QuestObjectiveProto& objective) {
    return objective.has_resources_collected_objective()
               ? GoodOf(objective.resources_collected_objective().resource_type())
               : nullptr;
}

// Some kinds say how or where it is to be done.
const char* IconByChoices(const QuestObjectiveProto& objective) {
    // Keys are the names of enum values as the protocol spells them. Renaming one there breaks no
    // build; the icon just falls back to that of the kind.
    static constexpr std::pair<std::string_view, const char*> kIcons[] = {
        {"TOTEM", "totem"}, {"PERSONAL_PARK_PLAY", "grow"}, {"SOLO_SETTLEMENT_POI_TYPE", "house"}};
    const auto& all = *objective.GetReflection();
    // Reflection finds whichever member of the oneof is set, so new kinds with such a choice need
    // no code here. It yields null when none is set.
    const auto* kind =
        all.GetOneofFieldDescriptor(objective, objective.GetDescriptor()->FindOneofByName("objective"));
    if (!kind) return nullptr;
    // GetMessage demands a message field, so every member of the oneof has to be a message.
    const google::protobuf::Message& wish = all.GetMessage(objective, kind);
    for (int i = 0; i < wish.GetDescriptor()->field_count(); ++i) {
        const auto* field = wish.GetDescriptor()->field(i);
        // Fields that aren't enums have no enum type, and GetEnum may only be called on single
        // fields, not on repeated ones.
        if (!field->enum_type() || field->is_repeated()) continue;
        // An unset field gives its default value, which is then looked up like any other. The
        // first field with a known name decides.
        const auto* choice = wish.GetReflection()->GetEnum(wish, field);
        const auto* icon =
            std::ranges::find(kIcons, choice->name(), &std::pair<std::string_view, const char*>::first);
        if (icon != std::end(kIcons)) return icon->second;
    }
    return nullptr;
}

std::string AmountIn(const QuestObjectiveProto& objective, int amount) {
    return AmountText(objective.resources_collected_objective().resource_type(), amount);
}

// Tries the resource, then the friendship level, then the row of the kind. An empty result means
// that there are no words here and the caller has to find others.
std::string WordsOf(PlatformAPI::LocalizationManager& texts, const QuestObjectiveProto& objective) {
    const int count = ProgressOf(objective).Goal;
    const std::string goal = AmountIn(objective, count);
    // A single card counts as one even though its goal is told in pieces. With a unit of 100, a
    // goal of 100 takes the text for one and 300 the text for many; with a unit of 1, goals of 0
    // and 1 take the text for one.
    const bool areMany = count > 1 && count != UnitOf(objective);
    if (const auto* good = CollectedBy(objective)) {
        const std::string icon(ProtoUtils::ConvertResourceTypeToSprite(good->type));
        // The space tag belongs to the icon, so the texts have no blank between {1} and the word.
        return texts.Format(areMany ? good->many : good->one, goal, icon + "<space=6px>");
    }
    const int level = int(objective.reach_friendship_level_with_npcs_objective().friendship_level());
    // Other kinds read as level 0 through the default message. A friendship objective without a
    // level goes on to its row in the table, about meeting characters.
    if (level) {
        const std::string name = ProtoUtils::FriendName(texts, level);
        return areMany ? texts.Format("Become {0} of {1} characters", name, goal)
                       : texts.Format("Become {0} of a character", name);
    }
    const Kind* kind = KindOf(objective);
    const char* text = !kind ? "" : areMany ? kind->many : kind->one;
    // Only a text that isn't empty is formatted. The tier is passed for every kind; where it isn't
    // a building objective it is 0 and no text refers to it.
    return *text ? texts.Format(text, goal, int(objective.start_buildings_objective().tier())) : "";
}

}  // namespace

// The reference points into the quest, so it is valid only as long as the quest lives and is
// unchanged.
const std::string& TitleOf(const Quest::QuestProto& quest) {
    return quest.title_loc_key().empty() ? quest.title() : quest.title_loc_key();
}

std::string TextOf(PlatformAPI::LocalizationManager& texts, const QuestObjectiveProto& objective) {
    // A key from the server wins over the words built here. It gets the goal as {0}, in the same
    // unit in which the player reads it elsewhere.
    if (const std::string& key = objective.description_loc_key(); !key.empty())
        return texts.Format(key, AmountIn(objective, ProgressOf(objective).Goal));
    const std::string words = WordsOf(texts, objective);
    return words.empty() ? texts.Text(objective.description()) : words;
}

std::string CaptionOf(PlatformAPI::LocalizationManager& texts, const QuestObjectiveProto& objective) {
    // The resource comes first, because the general row for collecting has no caption.
    if (const auto* good = CollectedBy(objective)) return texts.Text(good->caption);
    const Kind* kind = KindOf(objective);
    return kind ? texts.Text(kind->caption) : "";
}

std::string IconOf(const QuestObjectiveProto& objective) {
    // The override counts only if there is a sprite of that name, so an icon that this client
    // lacks falls through to the next source.
    if (FindSprite(objective.icon_override())) return objective.icon_override();
    if (const Good* good = CollectedGood(objective)) return good->icon;
    // Must come before the row of the kind, which nearly always has an answer and would hide the
    // finer choice.
    if (const char* icon = IconByChoices(objective)) return icon;
    // A start-buildings objective that names its building thus shows "townHall" in place of the
    // "hammer" of its row.
    if (objective.start_buildings_objective().has_building_id()) return "townHall";  // a certain one
    const Kind* kind = KindOf(objective);
    return kind ? kind->icon : "target";
}

int UnitOf(const QuestObjectiveProto& objective) {
    // Relies on the default resource type not being one in pieces, since other kinds arrive here
    // with it. With a unit of 100, a goal of 500 is 5 cards.
    return IsInPieces(objective.resources_collected_objective().resource_type()) ? kPiecesPerCard : 1;
}

std::string CountText(const QuestObjectiveProto& objective) {
    const ObjectiveProgress progress = ProgressOf(objective);
    // Progress may run past the goal, so it is capped: 7 of 5 is told as 5 of 5.
    return AmountIn(objective, std::min(progress.Current, progress.Goal)) + "/" +
           AmountIn(objective, progress.Goal);
}

}  // namespace Orvex
