#include "world/effects/Install.h"

#include "world/effects/AchievementCollectionVFX.h"
#include "world/effects/CollectibleUIVisuals.h"

namespace Orvex {

void InstallEffects(Container& scene) {
    scene.Single<Effects>();
    scene.SingleWithId<CollectibleUIVisuals, RewardVisuals>("ScreenSpace");
    scene.SingleWithId<AchievementCollectionVFX, RewardVisuals>("Achievement");
}

}  // namespace Orvex
