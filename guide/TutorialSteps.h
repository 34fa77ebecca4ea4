/*
 * Holds the texts by which quests, tutorial steps and loot packs are named, as constants without
 * any logic. Quest ids and loot packs are members of structs with one shared instance each, read
 * as MainQuestIds.CRAFTING_CARDS; steps are plain constants in two namespaces, read as
 * MainTutorialSteps::CRAFT_CARD. The quest chain takes a quest id to find its step, or a step to
 * start or complete it. A constant's own name matters only to the compiler, while a changed text
 * names something else.
 */
#pragma once

// The quests of the main story, the steps in which the game is explained, and what players get on the way.
// The server knows them by these names.
namespace Orvex {

// The members are pointers, so == between two of them compares addresses; compare them as
// std::string or std::string_view. The ids are text, not numbers: two have seven characters
// instead of eight, and padding one with a zero would make a different id.
struct MainQuestIdRows {
    const char* EXPLORER_TRAINING = "7ffd67c9";
    const char* GET_ROLLING = "eb2fa385";
    const char* HARVEST_DICE = "42050f38";
    const char* RESOURCE_GARDENS = "bac22568";
    const char* CRAFTING_CARDS = "2f9f88fb";
    const char* VICTORY_POINTS = "e5e95e9";
    const char* VICTORY_POINTS_2 = "e7b2eda";
    const char* UNLOCKING_CARDS = "8c98a70c";
    const char* CONSTRUCTION = "1fc00006";
    const char* UNLOCKING_CARDS_2 = "8c7c0e1b";
    const char* FORAGING = "8095fc43";
    const char* RESOURCE_CENTER = "1bb43ab8";
    const char* RESOURCE_CENTER_2 = "80cf2e25";
    const char* HARVEST_DICE_2 = "80ebc716";
    const char* SETTLEMENT_UPGRADE_CARD = "8124f8f8";
    const char* CONTRIBUTE_GROW = "d211011a";
    const char* RESOURCE_GARDENS_4 = "badebe59";
    const char* ACHIEVEMENTS = "f723db38";
    const char* GOLDEN_SETTLEMENTS = "4d1bcd89";
    const char* GOLDEN_SETTLEMENTS_2 = "b629264d";
    const char* GOLDEN_SETTLEMENTS_3 = "4f170716";
    // This name, HARVEST_DICE, RESOURCE_CENTER, NPC_INTRO and TRADE_WITH_FRIEND exist among the
    // steps too. Both kinds are const char*, so the compiler accepts a step's text where a quest
    // id is wanted.
    const char* WENDRA_TRADE = "d35b838c";
    const char* NPC_INTRO = "6c496455";
    const char* TRADE_WITH_FRIEND = "f84ff91a";
};
// A constexpr object without an initializer needs a default for each member, so a new row without
// its text does not compile. Being inline, it is one object for the whole program, however many
// files include it.
inline constexpr MainQuestIdRows MainQuestIds;

// Those with {0} are completed by whoever records them.
namespace MainTutorialSteps {
inline constexpr const char* CORE_FTUE = "V3_MAIN_QUEST_STEP_CORE_FTUE";
inline constexpr const char* CORE_FTUE_MONUMENT_BUILT = "V3_MAIN_QUEST_CORE_FTUE_MONUMENT_BUILT";
inline constexpr const char* CORE_FTUE_FACTION_CHOSEN = "V3_MAIN_QUEST_CORE_FTUE_FACTION_CHOSEN";
// The placeholder has to be filled before the step is recorded: with X for {0} it becomes
// V3_MAIN_QUEST_CORE_FTUE_FACTION_X_TAPPED.
inline constexpr const char* CORE_FTUE_FACTION_TYPE_TAPPED = "V3_MAIN_QUEST_CORE_FTUE_FACTION_{0}_TAPPED";
inline constexpr const char* CORE_FTUE_NAME_CHOSEN = "V3_MAIN_QUEST_CORE_FTUE_NAME_CHOSEN";
inline constexpr const char* SOLO_SETTLEMENT_INTRO = "V3_SOLO_SETTLEMENT_INTRO";
inline constexpr const char* PLAY_DICE_MINIGAME = "V3_PLAY_DICE_MINIGAME";
inline constexpr const char* PLAY_3_DICE_MINIGAMES = "V3_PLAY_3_DICE_MINIGAMES";
inline constexpr const char* HARVEST_DICE = "V3_MAIN_QUEST_STEP_HARVEST_DICE";
inline constexpr const char* GPS_UNLOCK = "V3_GPS_UNLOCK";
inline constexpr const char* AVATAR_CREATE = "V3_AVATAR_CREATE";
inline constexpr const char* SOLO_SETTLEMENT_PLACEMENT = "V3_SOLO_SETTLEMENT_PLACEMENT";
inline constexpr const char* SOLO_SETTLEMENT_PLACE_TAPPED = "V3_SOLO_SETTLEMENT_PLACE_TAPPED";
// This text and the next begin with V2, not V3, so the prefix can't be added by rule or used to
// pick out the main steps.
inline constexpr const char* PERSONAL_PARK_PLACEMENT = "V2_MAIN_QUEST_PERSONAL_PARK_PLACEMENT";
// The text has no PARK in it, unlike the constant's name, so neither can be derived from the
// other.
inline constexpr const char* PERSONAL_PARK_PLACE_TAPPED = "V2_MAIN_QUEST_PERSONAL_PLACE_TAPPED";
inline constexpr const char* CRAFT_CARD = "V3_MAIN_QUEST_STEP_CRAFT_CARD";
inline constexpr const char* SOLO_SETTLEMENT_RELO = "V3_SOLO_SETTLEMENT_RELO";
inline constexpr const char* SCORE_VP = "V3_SCORE_VP";
inline constexpr const char* UNLOCK_CARD = "V3_MAIN_QUEST_STEP_UNLOCK_CARD";
// Goes with the quest UNLOCKING_CARDS, not with CONSTRUCTION, which has no step to start with.
inline constexpr const char* BUILD_STOREHOUSE = "V3_MAIN_QUEST_STEP_BUILD_STOREHOUSE";
inline constexpr const char* GRANT_BUILDING_CARDS = "V3_MAIN_QUEST_STEP_GRANT_BUILDING_CARDS";
inline constexpr const char* UNLOCK_BUILDING_CARDS = "V3_MAIN_QUEST_STEP_UNLOCK_BUILDING_CARDS";
// No quest has this step, so QuestChainController::CanTutorialStepStart refuses it.
inline constexpr const char* FIRST_BACKPACK_OPEN = "V3_FIRST_BACKPACK_OPEN";
inline constexpr const char* COLLECT_SHRUB = "V3_MAIN_QUEST_STEP_SHRUB";
inline constexpr const char* TRADE_NPC = "V3_MAIN_QUEST_STEP_TRADE_NPC";
inline constexpr const char* TOTEM = "V3_MAIN_QUEST_STEP_TOTEM";
inline constexpr const char* UNLOCK_SETTLEMENT_UPGRADE_CARD = "V3_UNLOCK_SETTLEMENT_UPGRADE_CARD";
inline constexpr const char* RESOURCE_CENTER = "V3_MAIN_QUEST_RESOURCE_CENTER";
inline constexpr const char* EXPLORER_POINTS = "V3_MAIN_QUEST_STEP_EXPLORER_POINTS";
inline constexpr const char* GAMEBOARD_INTRO = "V3_MAIN_QUEST_GAMBOARD_INTRO";
inline constexpr const char* PROMO_TRACKING_BUBBLE = "V3_PROMO_{0}_OPENBUBBLE";
inline constexpr const char* QUEST_TRACKING_BUBBLE = "V3_QUEST_{0}_{1}_OPENBUBBLE";
inline constexpr const char* QUEST_TRACKING_TAPSTART = "V3_QUEST_{0}_{1}_TAPSTART";
inline constexpr const char* QUEST_TRACKING_REWARD_SUCCESS = "V3_QUEST_{0}_{1}_REWARD_SUCCESS";
inline constexpr const char* QUEST_TRACKING_REWARD_FAIL = "V3_QUEST_{0}_{1}_REWARD_FAIL";
inline constexpr const char* NPC_MET = "V3_NPC_{0}_{1}_MET";
inline constexpr const char* NPC_QUEST_ACCEPT = "V3_NPC_{0}_{1}_QUEST_{2}_ACCEPT";
// Takes four values in this order: a, b, c and d give V3_NPC_a_b_QUICKTRADE_c_FOR_d. The first two
// stand where NPC_MET and NPC_QUEST_ACCEPT have theirs.
inline constexpr const char* NPC_QUICK_TRADE = "V3_NPC_{0}_{1}_QUICKTRADE_{2}_FOR_{3}";
inline constexpr const char* INTRO_SCORE_BUTTON = "V3_MAIN_QUEST_STEP_SCORE_BUTTON";
inline constexpr const char* INTRO_STRATEGY_MAPS = "V3_MAIN_QUEST_INTRO_STRATEGY_MAPS";
inline constexpr const char* TOTEM_MAP_DISCOVER = "V3_TOTEM_MAP_DISCOVER";
inline constexpr const char* WENDRA_TRADE = "V3_CHALLENGE_QUEST_WENDRA_TRADE";
inline constexpr const char* NPC_INTRO = "V3_CHALLENGE_QUEST_STEP_NPC_INTRO";
inline constexpr const char* TRADE_WITH_FRIEND = "V3_CHALLENGE_QUEST_TRADE_WITH_FRIEND";
inline constexpr const char* PLAYER_PROFILE_ACHIEVEMENTS = "V3_STEP_PLAYER_PROFILE_ACHIEVEMENTS";
inline constexpr const char* FIRST_COMMUNITY_SETTLEMENT = "V3_MAIN_QUEST_FIRST_COMMUNITY_SETTLEMENT";
inline constexpr const char* COMMUNITY_SETTLEMENT_GROW = "V3_CHALLENGE_QUEST_COMMUNITY_SETTLEMENT_GROW";
inline constexpr const char* PUBLIC_PARK_GARDEN_TUTORIAL = "V3_PUBLIC_PARK_GARDEN_TUTORIAL";
inline constexpr const char* GOLDEN_SETTLEMENT_INTRO = "V3_MAIN_QUEST_STEP_GOLDEN_SETTLEMENT_INTRO";
inline constexpr const char* GOLDEN_SETTLEMENT_PLACEMENT = "V3_MAIN_QUEST_STEP_GOLDEN_SETTLEMENT_PLACEMENT";
inline constexpr const char* GOLDEN_SETTLEMENT_INTERNAL_INTRO =
    "V3_MAIN_QUEST_STEP_GOLDEN_SETTLEMENT_INTERNAL_INTRO";
inline constexpr const char* GOLDEN_SETTLEMENT_INTERNAL = "V3_MAIN_QUEST_STEP_GOLDEN_SETTLEMENT_INTERNAL";
inline constexpr const char* GOLDEN_SETTLEMENT_BUILD = "V3_MAIN_QUEST_STEP_GOLDEN_SETTLEMENT_BUILD";
inline constexpr const char* GOLDEN_SETTLEMENT_REMOVE_BUILDING =
    "V3_MAIN_QUEST_STEP_GOLDEN_SETTLEMENT_REMOVE_BUILDING";
inline constexpr const char* GOLDEN_SETTLEMENT_GROW = "V3_MAIN_QUEST_STEP_GOLDEN_SETTLEMENT_GROW";
}  // namespace MainTutorialSteps

namespace SideTutorialSteps {
inline constexpr const char* INVALID_PLACEMENT_PERSONAL_SETTLEMENT =
    "V3_MAIN_QUEST_INVALID_PLACEMENT_PERSONAL_SETTLEMENT";
inline constexpr const char* INVALID_PLACEMENT_RESOURCE_GARDEN =
    "V3_MAIN_QUEST_INVALID_PLACEMENT_RESOURCE_GARDEN";
inline constexpr const char* FIRST_VP_CONTRIBUTION_INTRO = "V3_FIRST_VP_CONTRIBUTION_INTRO";
inline constexpr const char* FIRST_VP_CONTRIBUTION_POST_INTRO = "V3_FIRST_VP_CONTRIBUTION_POST_INTRO";
}  // namespace SideTutorialSteps

// The first two texts repeat the member's name, while the other three put V3_TUTORIAL_ in front of
// it. What is asked for must be the text, not the name.
struct MainLootPackRows {
    const char* CORE_FTUE_PRELOAD_INVENTORY = "CORE_FTUE_PRELOAD_INVENTORY";
    const char* SOLO_SETTLEMENT_PLACEMENT_CARD = "SOLO_SETTLEMENT_PLACEMENT_CARD";
    const char* RESOURCE_CENTER_DISCOVER_POI = "V3_TUTORIAL_RESOURCE_CENTER_DISCOVER_POI";
    // Granting this pack a second time leaves the balances as they are, so a lesson that is
    // repeated may ask for it again.
    const char* RESOURCE_CENTER_HARVEST_0 = "V3_TUTORIAL_RESOURCE_CENTER_HARVEST_0";
    const char* RESOURCE_CENTER_HARVEST_1 = "V3_TUTORIAL_RESOURCE_CENTER_HARVEST_1";
};
inline constexpr MainLootPackRows MainLootPacks;

}  // namespace Orvex
