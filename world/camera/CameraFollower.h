#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"

namespace Orvex {

class CameraOrbitController;

// Stands where the world's camera stands, and looks the same way, without being a part of it.
class CameraFollower : public Component {
public:
    void OnStart() override { Follow(); }

private:
    Task<> Follow();

    Inject<CameraOrbitController> _cameraOrbitController;
};

}  // namespace Orvex
