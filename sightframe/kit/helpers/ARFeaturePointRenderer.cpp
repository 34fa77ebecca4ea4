/*
 * Shows the points of each frame's cloud with a pool of nodes that grows as needed and is
 * destroyed with the component. A frame without a cloud leaves the last points standing.
 */
#include "sightframe/kit/helpers/ARFeaturePointRenderer.h"

namespace Sightframe {

void ARFeaturePointRenderer::OnStart() {
    _hub->DidUpdateFrame.Add(*this, [this](IARSession&, const Frame& frame) {
        if (const auto& cloud = frame->RawFeaturePoints()) Place(*cloud);
    });
}
void ARFeaturePointRenderer::OnDestroy() {
    for (const Ref<Node>& point : _existingPoints)
        if (point) point->Destroy();
}

void ARFeaturePointRenderer::Place(const ARPointCloud& cloud) {
    // A negative maximum becomes 0 first; as a size_t it would be huge.
    const size_t count = std::min(cloud.points.size(), size_t(std::max(MaxFeaturePoints, 0)));
    while (_existingPoints.size() < count)
        _existingPoints.emplace_back(Instantiate(FeaturePointsObjectTemplate, Host()));
    for (size_t i = 0; i < _existingPoints.size(); ++i) {
        if (i < count) _existingPoints[i]->SetPosition(cloud.points[i]);
        _existingPoints[i]->SetActive(i < count);
    }
}

}  // namespace Sightframe
