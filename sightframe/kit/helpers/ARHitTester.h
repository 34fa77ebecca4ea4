#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/helpers/Template.h"

namespace Sightframe {

// Puts something down wherever a finger touches a real surface.
class ARHitTester : public Component {
public:
    Ref<Engine::Camera> Camera;
    ARHitTestResultType HitTestType = ARHitTestResultType::ExistingPlane;
    Template PlacementObjectTemplate;
    float PlacementHeight = 1;  // of what is put down; its origin is in its middle

    void OnStart() override;
    void OnDestroy() override;

private:
    void Touch(glm::vec2 screenPoint);

    Inject<ARSession> _hub;
    std::vector<Ref<Node>> _placedObjects;
};

}  // namespace Sightframe
