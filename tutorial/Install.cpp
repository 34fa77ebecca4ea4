#include "tutorial/Install.h"

#include "tutorial/QuestChainTutorialSpawner.h"
#include "tutorial/lessons/FirstLessons.h"
#include "tutorial/lessons/QuestHands.h"
#include "tutorial/opening/FirstSteps.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallTutorial(Container& scene) {
    scene.Get<WorldParts>().Add<FirstSteps>();
    scene.Get<WorldParts>().Add<FirstLessons>();
    scene.Get<WorldParts>().Add<QuestHands>();
    scene.Get<WorldParts>().Add<QuestChainTutorialSpawner>();
}

}  // namespace Orvex
