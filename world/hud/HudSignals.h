#pragma once

#include "app/screens/ScreenSignals.h"
#include "protocol/Forward.h"

// Where the buttons around the map lead, and what they ask for, wherever they stand.
namespace Orvex {

inline constexpr ScreenId<std::string> kPlayerProfile{"PlayerProfile"};  // a tab
inline constexpr ScreenId<std::string> kQuestInbox{"QuestInbox"};        // a quest
inline constexpr ScreenId<std::string> kSeasonStatus{"SeasonStatus"};    // a place on the map of all regions
inline constexpr ScreenId<std::string> kInbox{"Inbox"};                  // a letter or a post
// The settlements nearby: true for those with a Fabled Harvest.
inline constexpr ScreenId<bool> kSettlementNavigation{"SettlementNavigation"};
inline constexpr ScreenId<> kMapView{"MapView"}, kSlideOut{"SlideOut"}, kBuildingTracker{"BuildingTracker"},
    kTutorials{"Tutorials"}, kAlmanac{"Almanac"}, kChat{"Chat"};
// Rewards for which there is no room.
inline constexpr ScreenId<Loot::LootPackageProto> kLimitNotification{"LimitNotification"};

struct RankingButtonSignal {};  // the rankings, with the map of all regions
// A note about a quest has left.
struct ToastResignedSignal {
    std::string Key;
};
// How much has been said since the player was in the chat.
struct ChatNews {
    int Count;
};
// A season has begun while the player looks at the map, which has its buttons again.
struct BetweenSeasonsUIWorldViewLoaded {};

}  // namespace Orvex
