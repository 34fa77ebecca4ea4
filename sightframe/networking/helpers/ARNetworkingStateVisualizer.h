#pragma once

#include "engine/ui/Graphic.h"
#include "sightframe/networking/ARNetworking.h"

namespace Sightframe {

// A light that tells how well this device knows where it is among the others.
class ARNetworkingStateVisualizer : public Component {
public:
    void OnCreate() override;

private:
    Slot<Panel> _syncIndicator{this, "syncIndicator"};
    Inject<ARNetworking> _hub;
};

}  // namespace Sightframe
