#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "quests/sidebar/NpcFriendshipLevelImage.h"

namespace Orvex {

class PlayerInventoryUpdate;
namespace PlatformAPI {
class LocalizationManager;
}

// A note about one of the player's quests: it slides in, stays a while, leaves and ends itself. A tap on it
// leads to the quest.
class QuestProgressToast : public Component {
public:
    enum class ToastType { QuestAccepted, QuestUpdated, QuestCompleted, NewMessage, AchievementUpdated };

    // How far one of its objectives has come.
    void Init(const Quest::QuestProto& quest, const Inventory::QuestStatusProto& status,
              const Quest::QuestObjectiveProto& objective);
    // That there is something new about the whole.
    void InitAccepted(const Quest::QuestProto& quest, const Inventory::QuestStatusProto& status,
                      ToastType type);

    void OnCreate() override;

private:
    void Start(const Quest::QuestProto& quest, const Inventory::QuestStatusProto& status);
    void OpenQuest();

    Slot<CanvasGroup> _group{this, "group"};
    Slot<Button> _dismissButton{this, "dismissButton"};
    Slot<Label> _complete{this, "complete"}, _objective{this, "objective"}, _count{this, "count"};
    Slot<Picture> _questIcon{this, "questIcon"}, _checkmark{this, "checkmark"}, _tip{this, "tip"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Element> _progressPanel{this, "progressPanel"};
    Slot<NpcFriendshipLevelImage> _friendLevel{this, "friendLevel"};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    std::string _cardId;  // of the quest in the journal
};

}  // namespace Orvex
