#include "minigames/Install.h"

#include "minigames/daily/SidebarDailyDicePromo.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallMinigames(Container& scene) { scene.Get<WorldParts>().Service<SidebarDailyDicePromo>(); }

}  // namespace Orvex
