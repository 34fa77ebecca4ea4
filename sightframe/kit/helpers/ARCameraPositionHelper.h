#pragma once

#include "sightframe/kit/ARSession.h"

namespace Sightframe {

// Moves its node to where the phone is.
class ARCameraPositionHelper : public Component {
public:
    void OnStart() override;

private:
    void Follow(const ARFrame& frame);

    Inject<ARSession> _hub;
};

}  // namespace Sightframe
