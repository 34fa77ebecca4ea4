#pragma once

#include <map>
#include <string>
#include <vector>

#include "services/quests/ObjectiveProgress.h"

namespace Engine {
class StoredSettings;
}
namespace Orvex::Inventory {
class QuestStatusProto;
}
namespace Orvex::Quest {
class QuestProto;
}

namespace Orvex {

// The numbers are stored, and the order in which they stand beside the map.
enum class QuestSidebarBubbleState { Completed, New, Expired, Normal, Uninitialized };

struct QuestBubble {
    std::string uid, questId, npcId;
    QuestSidebarBubbleState state;
    int64_t end = 0;  // of a daily quest
    bool isFriendship = false;
};
// Something to tell beside a bubble.
struct QuestNews {
    std::string uid, text;  // without a text: what the icon stands for is done
    std::string icon = {};
    bool isGlobal = false;  // wherever the player is
};

// Which quests stand beside the map, and what there is to tell about them. No scene, no clock; what the
// device remembers is handed to it.
class QuestBubbles {
public:
    struct Quest {
        const Orvex::Quest::QuestProto& definition;
        const Inventory::QuestStatusProto& status;
    };
    // Compares with the last time. `resetHour`: when the day of daily quests ends, in local time.
    std::vector<QuestNews> Follow(const std::vector<Quest>& quests, Engine::StoredSettings& settings,
                                  int64_t now, int resetHour);
    const std::vector<QuestBubble>& Shown() const { return _shown; }  // in their order

    static QuestSidebarBubbleState StateOf(
        const std::string& uid, const Engine::StoredSettings& settings,
        QuestSidebarBubbleState otherwise = QuestSidebarBubbleState::Uninitialized);
    static void Save(const std::string& uid, QuestSidebarBubbleState state, Engine::StoredSettings& settings,
                     int64_t now);
    // A daily quest that wasn't done on its day.
    static bool IsOver(const Quest& quest, int64_t now, int resetHour);
    // When a daily quest ends that began then.
    static int64_t DailyEnd(int64_t start, int resetHour);

private:
    void TellProgress(const Quest& quest, const std::vector<ObjectiveProgress>& before,
                      const std::vector<ObjectiveProgress>& now, Engine::StoredSettings& settings,
                      int64_t seconds, std::vector<QuestNews>& news) const;

    std::vector<QuestBubble> _shown;
    std::map<std::string, std::vector<ObjectiveProgress>> _known;  // by uid
};

}  // namespace Orvex
