/*
 * Puts the kit's shared objects into the container it is given; an ArEngine, which
 * NativeARSession::Create asks of its scope, has to be bound besides.
 */
#include "sightframe/kit/Install.h"

#include "sightframe/kit/ARCameraFeed.h"
#include "sightframe/kit/ARCapabilityChecker.h"
#include "sightframe/kit/ARReferenceImages.h"
#include "sightframe/kit/depth/MonoDepth.h"
#include "sightframe/kit/location/NativeLocationServiceSession.h"

namespace Sightframe {

void InstallKit(Container& device) {
    device.Single<ARSession>();
    device.Single<ARSessionCameraFeedExtension>();
    device.Single<ARReferenceImages>();
    device.Single<MonoDepth>();
    device.Single<NativeLocationServiceSession>();
    device.Single<ARCapabilityChecker>();
}

}  // namespace Sightframe
