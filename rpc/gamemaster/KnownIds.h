/*
 * Gives names to catalogue ids, with a struct for each kind and one constant object of it, so that
 * a use reads Known::Buildings.Monument and the compiler catches a misspelt name. The ids are
 * texts whose exact spelling counts, including upper and lower case. They are held as C pointers:
 * == between two of them compares addresses, so one side of a comparison has to be a std::string
 * or std::string_view.
 */
#pragma once

// What the code itself names of the server's catalogue, a list for each kind. The stand-in server checks that all
// of it exists: where one is missing, a flow ends or asks for it again and again.
namespace Orvex::Known {

struct CardIds {
    const char* Hometown = "af2e95f";
    const char* SoloSettlement = "4ea8118e";
    const char* Garden = "561012cb";
    const char* TownCenter = "316623dd";
    const char* Monument = "4fd5296e";
    const char* StoreHouse = "1b47e870";
    const char* GrainMarket = "bd4bf6e5";
    const char* TreasureMap = "c9d390e5";
    // An id like the others although it has digits only; it stays a text.
    const char* GreaterRange = "275";
    const char* PlentifulHarvest = "f0e24468";
    const char* Productivity = "56465423";
    const char* ChitWildcard = "e15f6653";
    const char* DiceCooldown = "7bc80fce";
};
// A constant without an initializer compiles only because each member of the struct has a default
// value, so an id added without its text is an error here. Being inline, it is one object for the
// whole program, however many sources include this header.
inline constexpr CardIds Cards;

// Buildings have ids apart from the cards of the same name: the monument is 4fd5296e as a card and
// d13360a3 as a building. A card's building_id takes the one from this list.
struct BuildingIds {
    const char* TownCenter = "fa6a8b59";
    const char* Monument = "d13360a3";
};
inline constexpr BuildingIds Buildings;

// Again a namespace of its own: PlentifulHarvest and DiceCooldown are in the list of cards too,
// with different ids.
struct ShopItemIds {
    const char* RoomForCards = "74085607";
    const char* RoomForGames = "abb8f050";
    const char* RoomForResources = "84013af5";
    const char* RoomForTradeBoxes = "9e6c9fbd";
    const char* ClearGardens = "f801f0e8";
    const char* FreeFabledTicket = "471320aa_fab1freev2";
    const char* PlentifulHarvest = "33260f55";
    const char* DiceCooldown = "5ff60d9f";
    const char* MoreScrolls = "d8c55c6c";
    const char* Scout = "4fd845b3";
    const char* DoubleXp = "853ceea8";
    const char* ParkHarvest = "ae624437";
};
inline constexpr ShopItemIds ShopItems;

// Packages and quests of the main story are in guide/TutorialSteps.h.
struct LootIds {
    const char* FirstDiceGame = "79c6ce40";
    const char* FirstResearch = "1f5f498f";
    const char* FirstResearchPoints = "ONBOARDING_RP_UNLOCK_V2_2";
    const char* FirstTotems = "ONBOARDING_TOTEMS";
    const char* FirstTotemsOnTheMap = "ONBOARDING_TOTEMS_1";
    const char* FirstExplorerPoints = "ONBOARDING_EXPLORER_POINTS_UNLOCK";
    // The only id in this list in mixed case. Putting it in capitals like its neighbours would
    // make it another id.
    const char* FirstHometown = "Onboarding_Hometown";
    const char* FirstSeasonsEnd = "ONBOARDING_SEASON_72_HOUR_REWARD";
    const char* Shrub1 = "SHRUB_TUTORIAL_1";
    const char* Shrub2 = "SHRUB_TUTORIAL_2";
    const char* Shrub3 = "SHRUB_TUTORIAL_3";
    // One package for each of the five resources, in the same order as the collecting achievements
    // below.
    const char* GrainCenterTokens = "GRAIN_RC_TUTORIAL_TOKENS";
    const char* LumberCenterTokens = "LUMBER_RC_TUTORIAL_TOKENS";
    const char* WoolCenterTokens = "WOOL_RC_TUTORIAL_TOKENS";
    const char* BrickCenterTokens = "BRICK_RC_TUTORIAL_TOKENS";
    const char* OreCenterTokens = "ORE_RC_TUTORIAL_TOKENS";
    // For what stood on the map and can't stay there.
    const char* SoloSettlementBack = "V3_INVALID_PLACEMENT_REFUND_PS";
    const char* GardenBack = "V3_INVALID_PLACEMENT_REFUND_PPP";
    const char* MoveSoloSettlement = "ONBOARDING_SOLO_MOVE_CARD";
    const char* MoveGarden = "ONBOARDING_PPP_MOVE_CARD";
    // In letters to those who played before there was a main story.
    const char* LetterWithSoloSettlement = "54be944b";
    const char* LetterWithExplorerPoints = "e0b7037b";
    const char* LetterWithGarden = "916c7a5e";
};
inline constexpr LootIds Loot;

struct QuestIds {
    const char* FirstSettlement = "79a5ea80";
    const char* FirstGarden = "46214d4f";
    const char* FirstPerson = "45c9506e";
    const char* FirstShrub = "af106666";
    const char* FirstResourceCenter = "a8476d90";
};
inline constexpr QuestIds Quests;

struct PersonIds {
    const char* First = "2fd77f15";
    const char* Wendra = "wendra";
};
inline constexpr PersonIds People;

struct AchievementIds {
    const char* PointsEarned = "622d269c";
    const char* DistanceWalked = "c820d686";
    const char* MayorshipsEarned = "9c080cca";
    const char* SeasonsPlayed = "531a7fef";
    const char* QuestsCompleted = "21ab6bf";
    const char* SettlementsDiscovered = "5b0fdbc5";
    const char* ResourceCentersDiscovered = "78a4d206";
    const char* GrainCollected = "5e708e14";
    const char* LumberCollected = "d1392e24";
    const char* WoolCollected = "544fa942";
    const char* BrickCollected = "ceb948e5";
    const char* OreCollected = "4f314b90";
};
inline constexpr AchievementIds Achievements;

}  // namespace Orvex::Known
