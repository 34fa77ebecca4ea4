/*
 * Binds the networking hubs and managers in a scope; only SceneNetworkMaster gets the scene's
 * name. IARNetworking fetches ARNetworking from its scope, so this has to run before one is built.
 */
#include "sightframe/networking/Install.h"

#include "sightframe/networking/ARNetworking.h"
#include "sightframe/networking/objects/NetworkSpawner.h"
#include "sightframe/networking/objects/SceneNetworkMaster.h"

namespace Sightframe {

void InstallNetworking(Container& scope, const std::string& scene) {
    scope.Single<MultipeerNetworking>();
    scope.Single<ARNetworking>();
    scope.Single<SessionSpecificNetworkMasterManager>();
    scope.Single<NetworkSpawner>();
    scope.Single<SceneNetworkMaster>(scene);
}

}  // namespace Sightframe
