/*
 * Gives the scene the guide's services; the quest chain is made at once, as it listens from its
 * creation.
 */
#include "guide/Install.h"

#include "guide/IntroTutorial.h"
#include "guide/ModuleSpawner.h"
#include "guide/SelectedTutorial.h"

namespace Orvex {

void InstallGuide(Engine::Container& scene) {
    scene.Eager<QuestChainController>();
    scene.Single<ModuleSpawner>();
    scene.Single<IntroTutorial>();
    scene.Single<SelectedTutorial>();
}

}  // namespace Orvex
