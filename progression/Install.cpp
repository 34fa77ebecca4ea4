/*
 * Registers what progression needs in a scene's container: the photo gallery and the season
 * starters as singles, and the watchers for levels, building cards, season status and the daily
 * recap as services of WorldParts.
 */
#include "progression/Install.h"

#include "progression/levels/GrantBuildingCards.h"
#include "progression/levels/LevelUpWatch.h"
#include "progression/recap/DailyRecapWatch.h"
#include "progression/season/SeasonStarters.h"
#include "progression/season/SeasonStatusController.h"
#include "runtime/media/PhotoGallery.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallProgression(Container& scene) {
    scene.Single<PhotoGallery>();
    scene.Single<SeasonStarters>();
    scene.Get<WorldParts>().Service<LevelUpWatch>();
    scene.Get<WorldParts>().Service<BuildingCardsWatch>();
    scene.Get<WorldParts>().Service<SeasonStatusController>();
    scene.Get<WorldParts>().Service<DailyRecapWatch>();
}

}  // namespace Orvex
