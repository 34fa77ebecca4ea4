#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/depth/MonoDepthWalkablePlane.h"

namespace Engine {
class MeshRenderer;
}

namespace Sightframe {

// Lays squares wherever one can walk, and if asked shows the points that this was found out from.
class MonoDepthWalkablePlaneHelper : public Component {
public:
    float pointObjectScale = 0.01f;
    int pointCloudDrawSkipCount = 6;  // every so many points gets a marker

    // The markers keep showing what was seen when they came.
    void ToggleDrawPointCloud();
    void ToggleDrawWalkablePlane();

    void OnStart() override;

private:
    void Show(const IARSession& session, const ARFrame& frame);
    void SetPixel(int index);
    void CapturePoints(const ARPointCloud& cloud);

    Inject<ARSession> _hub;
    Ref<MeshRenderer> _plane, _points;
    const MonoDepthWalkablePlane* _shown = nullptr;
    int _width = 0;
    float _voxelSize = 0;
    bool _drawWalkablePlane = false, _drawPointCloud = false;
};

}  // namespace Sightframe
