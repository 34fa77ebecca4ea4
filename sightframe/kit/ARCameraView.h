#pragma once

#include "sightframe/kit/ARSession.h"

namespace Engine {
class Camera;
}

namespace Sightframe {

// Stands where the phone is, shows what its camera sees and, in front of that, the things of one layer.
// Touches go through it.
class ARCameraView : public Component {
public:
    explicit ARCameraView(int layer) : _layer(layer) {}
    Camera& Lens() const { return *_lens; }

    void OnCreate() override;

private:
    const int _layer;
    Inject<ARSession> _hub;
    Ref<Camera> _lens;
};

}  // namespace Sightframe
