#pragma once

#include <set>
#include <string_view>
#include <vector>

#include "guide/TutorialSteps.h"
#include "rpc/BasePlatformApi.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryApi;
class InventoryManager;
class PlayerInventoryUpdate;

// A main quest that the player had is done.
struct QuestCompleted {
    const std::string& QuestId;
};
// The player has begun a quest.
struct QuestStarted {
    std::string QuestId;
};

// A quest of the main story with the steps in which it is explained.
struct QuestNode {
    std::string_view questId;
    std::vector<std::string_view> tutorialSteps;
};

enum class MainQuestVersion { Old, V3 };

// Knows which tutorial belongs to which quest of the main story, and so which step may start now.
class QuestChainController : public BasePlatformApi {
public:
    static const std::vector<QuestNode> MainQuestOrder;

    void OnCreate() override;

    // Who went through the first tutorial that the game had sees none of the later ones.
    MainQuestVersion Version() const;
    bool HasMainQuest() const { return !_mainQuests.empty(); }

    bool CanTutorialStepStart(std::string_view step, bool ignoreDisabled = false) const;
    bool CanTutorialStepStart(std::string_view step, MainQuestVersion version) const;
    bool IsTutorialStepDisabled(std::string_view step) const { return _disabled.contains(step); }
    // Not again before the game is started anew.
    void DisableTutorialStep(std::string_view step) { _disabled.emplace(step); }

    // Ends when the server has it, and the holdings show what came of it: also when whoever asked is gone by
    // then. The quests that come with the step are asked for before.
    Task<> CompleteTutorialStep(std::string step, std::vector<std::string> questIds = {});
    Task<> StartTutorialStep(const std::string& name);
    bool HasStartedTutorialStep(const std::string& name) const;

    // Null when no quest has the step.
    static const QuestNode* GetQuestNode(std::string_view step);
    static bool IsTutorialStepBoundToQuest(std::string_view step, std::string_view questId);
    // The last step of the quest; empty when it has none.
    static std::string_view GetQuestTutorialStep(std::string_view questId);
    bool IsCurrentMainQuest(std::string_view questId) const;
    // Whether the quest begins with a tutorial, and whether that may start now.
    bool HasQuestStartTutorialStep(std::string_view questId) const;
    bool CanStartQuestTutorialStep(std::string_view questId) const;

private:
    struct MainQuest {
        std::string id;
        bool completed;
    };
    void RefreshMainQuests();
    bool IsOnServer(std::string_view step) const;

    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    std::set<std::string, std::less<>> _disabled;
    std::vector<MainQuest> _mainQuests;
};

}  // namespace Orvex
