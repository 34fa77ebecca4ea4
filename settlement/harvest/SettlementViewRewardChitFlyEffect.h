#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// A chit on its way from the board to a place of the screen, also while the camera moves. Gone afterwards.
class SettlementViewRewardChitFlyEffect : public Component {
public:
    // From 0 to 1 from the bottom left, and so far in front of the camera.
    void FlyToScreenPosition(const glm::vec3& screenPosition, float duration);

    void OnUpdate() override;

private:
    void Apply(float time);

    glm::vec3 _startPosition{0}, _targetScreenPosition{0};
    glm::quat _startRotation{1, 0, 0, 0};
    float _duration = 1, _elapsedTime = 0;
};

}  // namespace Orvex
