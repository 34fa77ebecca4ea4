#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// For developers without a phone that measures depth: a floor, and where the camera looks at its
// middle from.
class MonoDepthEditorProxy : public Component {
public:
    // So many units of the scene are a metre.
    explicit MonoDepthEditorProxy(float worldScale) : _worldScale(worldScale) {}

    Ref<Node> ArCameraParent;

    void OnCreate() override;

private:
    const float _worldScale;
};

}  // namespace Orvex
