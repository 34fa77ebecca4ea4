/*
 * Decides at the start of each quest which tutorials are due, and announces them by signals or
 * starts their step in the quest chain.
 */
#include "tutorial/QuestChainTutorialSpawner.h"

#include "app/screens/ScreenSignals.h"
#include "guide/QuestChainController.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerProfileManager.h"
#include "tutorial/map/NpcIntro.h"
#include "world/WorldSignals.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/pickups/MapPickup.h"

namespace Orvex {

using namespace MainTutorialSteps;

void QuestChainTutorialSpawner::OnCreate() { On(&QuestChainTutorialSpawner::OnQuestStarted); }

void QuestChainTutorialSpawner::OnQuestStarted(const QuestStarted& started) {
    const auto has = [&](const char* step) {
        return QuestChainController::IsTutorialStepBoundToQuest(step, started.QuestId);
    };
    // With resource bundles switched on the shrub is passed over, and the resource center gets its
    // chance. Otherwise at most one of the two begins.
    if (has(COLLECT_SHRUB) && _chain->CanTutorialStepStart(COLLECT_SHRUB) &&
        !_gameMaster->IsFeatureEnabled(FeatureFlags::RESOURCE_BUNDLES)) {
        // Disabled before the signal goes out, so that whoever hears it already finds the step
        // taken.
        _chain->DisableTutorialStep(COLLECT_SHRUB);
        Fire(ShrubTutorialDue{});
    } else if (has(RESOURCE_CENTER) && !_inventoryManager->IsTutorialStepCompleted(RESOURCE_CENTER)) {
        _chain->DisableTutorialStep(RESOURCE_CENTER);
        Fire(OpenScreenSignal{kResourceCenterTutorial});
    }
    if (has(NPC_INTRO) && _chain->CanTutorialStepStart(NPC_INTRO) && _gates->IsOpen(Gate::People))
        Fire(NpcIntroDue{});
    // Not bound to the quest that has just started: any quest will do once the step can start.
    if (_chain->CanTutorialStepStart(TRADE_WITH_FRIEND)) _chain->StartTutorialStep(TRADE_WITH_FRIEND);
}

}  // namespace Orvex
