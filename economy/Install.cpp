#include "economy/Install.h"

#include "economy/rewards/RewardsSpawner.h"

namespace Orvex {

void InstallEconomy(Container& scene) { scene.Eager<RewardsSpawner>(); }

}  // namespace Orvex
