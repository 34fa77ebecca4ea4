#include "sightframe/remote/Install.h"

#include "sightframe/remote/PlayerMultipeerNetworking.h"

namespace Sightframe {

void InstallRemoteConnection(Container& scope) { scope.Single<RemoteConnection>(); }

void InstallPlayers(Container& scope) {
    scope.Single<PlayerMultipeerNetworking>();
    scope.Get<PlayerMultipeerNetworking>();
}

}  // namespace Sightframe
