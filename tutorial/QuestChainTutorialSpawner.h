/*
 * Declares the component that listens for started quests. The services it uses are only named
 * here, so the .cpp has to include their headers.
 */
#pragma once

#include "engine/core/Component.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class PlayerProfileManager;
class QuestChainController;
struct QuestStarted;

// Some quests begin with a tutorial.
class QuestChainTutorialSpawner : public Component {
public:
    void OnCreate() override;

private:
    void OnQuestStarted(const QuestStarted& started);

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerProfileManager> _gates;
    Inject<QuestChainController> _chain;
};

}  // namespace Orvex
