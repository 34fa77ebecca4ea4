#include "minigames/Install.h"

#include "minigames/daily/SidebarDailyDicePromo.h"
#include "minigames/dicetoss/DiceTossCards.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallMinigames(Container& scene) {
    scene.Eager<DiceTossCards>();
    scene.Get<WorldParts>().Service<SidebarDailyDicePromo>();
}

}  // namespace Orvex
