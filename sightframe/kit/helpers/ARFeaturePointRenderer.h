#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/helpers/Template.h"

namespace Sightframe {

// Marks the points that the engine goes by.
class ARFeaturePointRenderer : public Component {
public:
    Template FeaturePointsObjectTemplate;
    int MaxFeaturePoints = 0;

    void OnStart() override;
    void OnDestroy() override;

private:
    void Place(const ARPointCloud& cloud);

    Inject<ARSession> _hub;
    std::vector<Ref<Node>> _existingPoints;  // those that are too many now are switched off
};

}  // namespace Sightframe
