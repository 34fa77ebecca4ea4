/*
 * Copies the component's settings into a fresh world tracking configuration and runs the hub's
 * current session with it; without a session the call does nothing.
 */
#include "sightframe/kit/helpers/ARSessionRunner.h"

namespace Sightframe {

void ARSessionRunner::Run() {
    if (!_hub->Current()) return;
    ARWorldTrackingConfiguration configuration;
    configuration.isAutoFocusEnabled = AutoFocusEnabled;
    configuration.lightEstimationEnabled = LightEstimationEnabled;
    configuration.worldAlignment = WorldAlignment;
    configuration.isSharedExperienceEnabled = SharedExperienceEnabled;
    configuration.planeDetection = PlaneDetection;
    _hub->Current()->Run(configuration);
}

}  // namespace Sightframe
