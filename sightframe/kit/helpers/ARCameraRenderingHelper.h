#pragma once

#include "sightframe/kit/ARCameraFeed.h"
#include "sightframe/kit/helpers/ScreenKeeper.h"

namespace Engine {
class Camera;
}

namespace Sightframe {

// Shows what the phone's camera sees behind all that the camera on its node does, as long as a session runs.
class ARCameraRenderingHelper : public Component {
public:
    float zoom = 1;  // of the picture, and with it the scene

    void OnCreate() override;
    void OnDestroy() override { Stop(); }

private:
    void Begin(IARSession& session);
    void Stop();

    Inject<ARSession> _hub;
    Inject<ARSessionCameraFeedExtension> _feeds;
    Inject<Device> _device;
    Ref<Camera> _camera;
    Ref<ARCameraFeed> _feed;
    std::optional<ScreenKeeper> _screen;
    Own<Owner> _drawing;  // has the handlers for it
};

}  // namespace Sightframe
