#pragma once

#include "sightframe/kit/ARSession.h"

namespace Sightframe {

// Runs whichever session there is, when it is told to.
class ARSessionRunner : public Component {
public:
    bool SharedExperienceEnabled = false, LightEstimationEnabled = false, AutoFocusEnabled = true;
    Sightframe::PlaneDetection PlaneDetection = PlaneDetection::Horizontal;
    Sightframe::WorldAlignment WorldAlignment = WorldAlignment::Gravity;

    void Run();

private:
    Inject<ARSession> _hub;
};

}  // namespace Sightframe
