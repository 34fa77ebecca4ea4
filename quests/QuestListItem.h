#pragma once

#include "engine/ui/Widgets.h"
#include "quests/QuestSignals.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}
namespace Orvex::Quest {
class QuestObjectiveProto;
class QuestProto;
}  // namespace Orvex::Quest

namespace Orvex {

struct ClientUiUnlockMappings;
class GameMasterTemplateUpdate;
class InventoryApi;
class NPCSpawner;
struct NpcQuest;
class QuestDeals;

// One thing that a quest wants.
class QuestListItemObjective : public Component {
public:
    // `isHeld`: the player is at it. `isNext`: nothing has to be done before.
    void Show(const Quest::QuestObjectiveProto& objective, bool isHeld, bool isNext);

private:
    Slot<Picture> _icon{this, "icon"}, _check{this, "check"};
    Slot<Label> _text{this, "text"}, _count{this, "count"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<CanvasGroup> _group{this, "group"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// One quest with what it wants and brings, and all that the player can do with it: the same in the journal,
// at a person's and in the sheet over the map. It follows the player's progress by itself.
class QuestListItem : public Component {
public:
    // `npcId`: who gives it; empty for the guide.
    void Show(std::string questId, std::string npcId, QuestItemDisplayType display);
    const std::string& QuestId() const { return _questId; }
    HandlerList<> Chosen;    // its button was tapped
    HandlerList<> Finished;  // there is nothing left to do here

    void OnCreate() override;

private:
    struct Action;
    static const Action kActions[];

    void Refresh();
    void ShowNote(const NpcQuest& found);
    void ShowObjectives(const NpcQuest& found);
    void ShowUnlocks(const Quest::QuestProto& quest);
    void ShowRewards(const Quest::QuestProto& quest);
    const Action* Next(const NpcQuest& found) const;
    bool CanGoToSettlement() const;

    Task<> Act();
    Task<> Accept();
    Task<> Start();
    Task<> Complete();
    Task<> GoToSettlement();
    Task<> Abandon();

    Slot<Label> _title{this, "title"}, _note{this, "note"}, _text{this, "text"},
        _unlocksTitle{this, "unlocksTitle"};
    Slot<Column> _objectives{this, "objectives"};
    Slot<Row> _rewards{this, "rewards"}, _unlocks{this, "unlocks"};
    Slot<Button> _actionButton{this, "actionButton"}, _abandonButton{this, "abandonButton"};
    Inject<ClientUiUnlockMappings> _unlockMappings;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryApi> _inventoryApi;
    Inject<NPCSpawner> _people;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<QuestDeals> _quests;
    std::string _questId, _npcId;
    QuestItemDisplayType _display{};
    Task<> _acting;
};

}  // namespace Orvex
