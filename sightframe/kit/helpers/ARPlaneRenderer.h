#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/helpers/Template.h"

namespace Sightframe {

// Shows the flat surfaces that the engine has found.
class ARPlaneRenderer : public Component {
public:
    Template PlaneTemplate;           // one by one unit; is stretched to the surface
    bool DebugVisualization = false;  // place and size, in the first text that the template has

    void OnCreate() override;

private:
    void Refresh(const ARPlaneAnchor& plane);

    Inject<ARSession> _hub;
    std::map<Guid, Ref<Node>> _planeLookup;
};

}  // namespace Sightframe
