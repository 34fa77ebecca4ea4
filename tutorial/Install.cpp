/*
 * Puts the tutorial into a scene by adding its parts to the scene's WorldParts, which the
 * container must be able to provide. The spawner among them calls none of the others directly but
 * fires signals such as NpcIntroDue.
 */
#include "tutorial/Install.h"

#include "tutorial/QuestChainTutorialSpawner.h"
#include "tutorial/lessons/FirstLessons.h"
#include "tutorial/lessons/MapLessons.h"
#include "tutorial/lessons/OldLessons.h"
#include "tutorial/lessons/QuestHands.h"
#include "tutorial/map/MapChapters.h"
#include "tutorial/map/NpcIntro.h"
#include "tutorial/opening/Opening.h"
#include "tutorial/replay/TutorialController.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallTutorial(Container& scene) {
    scene.Get<WorldParts>().Add<Opening>();
    scene.Get<WorldParts>().Add<FirstLessons>();
    scene.Get<WorldParts>().Add<MapLessons>();
    scene.Get<WorldParts>().Add<OldLessons>();
    scene.Get<WorldParts>().Add<QuestHands>();
    scene.Get<WorldParts>().Add<MapChapters>();
    scene.Get<WorldParts>().Add<NpcIntro>();
    scene.Get<WorldParts>().Add<QuestChainTutorialSpawner>();
    // Goes to the container itself, not to the WorldParts like the rest.
    scene.Eager<TutorialLauncher>();
}

}  // namespace Orvex
