/*
 * Registers the stage, the atmospheres and the visuals of rewards and crafting in a scene's
 * container, and adds the atmosphere system to its world parts.
 */
#include "world/effects/Install.h"

#include "world/effects/AchievementCollectionVFX.h"
#include "world/effects/AtmosphereSystem.h"
#include "world/effects/CardCraftingVFX.h"
#include "world/effects/CollectibleUIVisuals.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallEffects(Container& scene) {
    scene.Single<Effects>();
    scene.Single<Atmospheres>();
    // Both serve RewardVisuals, so the id tells them apart.
    scene.SingleWithId<CollectibleUIVisuals, RewardVisuals>("ScreenSpace");
    scene.SingleWithId<AchievementCollectionVFX, RewardVisuals>("Achievement");
    scene.Single<CardCraftingVFX, CraftingVisuals>();
    scene.Get<WorldParts>().Add<AtmosphereSystem>();
}

}  // namespace Orvex
