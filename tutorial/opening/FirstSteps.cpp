/*
 * Once the world view is there, leads newcomers to a name and then to a faction, leaving out a
 * name already chosen. Both parts go the same way: listen for the signal, open the screen, wait,
 * and mark the step as completed.
 */
#include "tutorial/opening/FirstSteps.h"

#include "app/screens/ScreenHistoryManager.h"
#include "avatar/AvatarSignals.h"
#include "engine/core/Flow.h"
#include "guide/QuestChainController.h"
#include "guide/Tutorial.h"
#include "guide/TutorialSteps.h"
#include "services/inventory/InventoryManager.h"

namespace Orvex {

using namespace MainTutorialSteps;

Task<> FirstSteps::Play() {
    while (_screens->CurrentScreenId() != kWorldView) co_await NextFrame();
    co_await Seconds(2);  // a look at the world first
    const auto knows = [this](const char* step) {
        // The old chain counts as knowing every step, so Play ends at its first question.
        return _chain->Version() == MainQuestVersion::Old || _inventory->IsTutorialStepCompleted(step);
    };
    if (knows(CORE_FTUE_FACTION_CHOSEN)) co_return;

    const Tutorial tutorial(*this);
    if (!knows(CORE_FTUE_NAME_CHOSEN)) {
        _chain->StartTutorialStep(AVATAR_CREATE);
        // Listens before the screen is opened, so that its answer can't come too early.
        Flow named = Heard<NicknameSavedSignal>(*this);
        Fire(kCharacterCreation.With(Choosing::FirstTime));
        co_await named;
        co_await NextFrame();  // that screen still leaves
        _chain->CompleteTutorialStep(CORE_FTUE_NAME_CHOSEN);
    }
    Flow chosen = Heard<FactionChosenSignal>(*this);
    Fire(OpenScreenSignal{kChooseFaction});
    co_await chosen;
    Fire(CloseScreenSignal{kChooseFaction});
    _chain->CompleteTutorialStep(CORE_FTUE_FACTION_CHOSEN);
    _chain->CompleteTutorialStep(CORE_FTUE);
}

}  // namespace Orvex
