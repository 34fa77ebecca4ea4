#pragma once

#include "app/screens/ScreenSignals.h"

namespace Orvex {

// How a quest is presented, by whoever shows it.
enum class QuestItemDisplayType {
    Unassigned,
    PlayerProfile,
    NpcStore,
    DailyRecap,
    QuestStart,
    QuestQuickView,
    QuestComplete,
    MainQuestStart
};

// One of the player's quests over the map.
struct ShowQuest {
    std::string QuestId;  // the uid of the player's own copy
    QuestItemDisplayType DisplayType = QuestItemDisplayType::QuestQuickView;
};
inline constexpr ScreenId<ShowQuest> kQuestStatus{"QuestStatus"};
// In place of a quest it opens the journal at the letters.
inline constexpr const char* kLettersOfJournal = "journal_NEW_INBOX_MESSAGE";
// What somebody on the map has for the player, by their id.
inline constexpr ScreenId<std::string> kNpcStore{"NPCStore"};

// Of whom a quest is; empty for the guide.
struct QuestAcceptedSignal {
    std::string NpcId, QuestId;
};
// Its reward is taken.
struct QuestCompletedSignal {
    std::string NpcId, QuestId;
};
// A trade with somebody on the map is over, whatever came of it.
struct TradeAcceptedSignal {
    bool Completed;
};
// The player has talked to somebody for the first time.
struct NewNPCMet {
    std::string NpcId;
};

}  // namespace Orvex
