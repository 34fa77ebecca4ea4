#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// Beside a camera: a finger drags the ground below it, so that the point under the finger stays there.
class CameraControls : public Component {
public:
    HandlerList<> CameraPan;
    float MaxPanDistInches = 0.25f;  // in one frame

    void OnStart() override;
    void OnUpdate() override;

    bool Tapping() const { return TapPosition().has_value(); }
    std::optional<glm::vec2> TapPosition() const;  // in pixels

private:
    void PanCamera(glm::vec2 from, glm::vec2 to);
    std::optional<glm::vec2> _lastTapPosition;
};

}  // namespace Orvex
