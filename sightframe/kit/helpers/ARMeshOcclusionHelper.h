#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/depth/ARMeshOcclusion.h"
#include "sightframe/kit/depth/DisparityBufferSynchronization.h"

namespace Sightframe {

// Hides virtual things behind real ones, for the camera on its node, while a session sees depth.
class ARMeshOcclusionHelper : public Component {
public:
    bool occlusionEnabledOnStart = true;
    // Shows the camera's picture as large as the depth, and with it the scene.
    bool zoomMeshToFillScreen = false, zoomCameraToMatchMesh = false;

    bool OcclusionEnabled() const { return _occlusion && _occlusion->OcclusionEnabled; }
    void SetOcclusionEnabled(bool enabled);
    // Null until there is depth.
    ARMeshOcclusion* Occlusion() const { return _occlusion.get(); }

    void OnStart() override;
    void OnDestroy() override { Stop(); }

private:
    void Follow(IARSession& session, const ARFrame& frame);
    void Initialize(IARSession& session, const ARFrame& frame);
    void Stop();

    Inject<ARSession> _hub;
    Ref<Camera> _camera;
    std::shared_ptr<const DisparityBuffer> _lastDisparityKeyframe;
    DisparityBufferSynchronization _synchronization;
    DepthTexture _disparityTexture;
    Own<ARMeshOcclusion> _occlusion;
    float _nearClip = 0, _farClip = 0;  // of the camera before
};

}  // namespace Sightframe
