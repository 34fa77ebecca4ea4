#include "sightframe/remote/Install.h"

#include "sightframe/remote/PlayerARNetworking.h"
#include "sightframe/remote/PlayerARSession.h"
#include "sightframe/remote/PlayerMultipeerNetworking.h"
#include "sightframe/remote/Records.h"

namespace Sightframe {

void InstallRemoteConnection(Container& scope) {
    RegisterRecords();
    scope.Single<RemoteConnection>();
}

void InstallPlayers(Container& scope) {
    scope.Single<PlayerARSession>();
    scope.Single<PlayerMultipeerNetworking>();
    scope.Single<PlayerARNetworking>();
    scope.Get<PlayerARNetworking>();  // which asks for the others
}

}  // namespace Sightframe
