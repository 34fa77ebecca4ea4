#pragma once

#include "dice/SwipeManager.h"
#include "engine/physics/Physics.h"

namespace Orvex {

struct TargetData {
    float Angle = 0, Distance = 0;
    glm::vec3 Position{0};
};

// Turns a swipe into the place of the board that a throw goes to.
class ThrowTargetSetter : public Component {
public:
    HandlerList<const TargetData&> OnTargetSet;

    Ref<Node> throwOrigin;  // where throws start, and which way is forward; its own node unless set
    float maxAngle = 60;
    int layers = Physics::kAllLayers;  // of the board
    void SetThrowRange(float min, float max);
    float MinDistance() const { return _minDistance; }
    float MaxDistance() const { return _maxDistance; }

    TargetData CalculateTargetData(const SwipeData& swipe) const;
    void SetTarget(const TargetData& target) { OnTargetSet.Run(target); }

    void OnCreate() override;

private:
    Inject<Physics> _physics;
    float _minDistance = 2, _maxDistance = 20;
};

}  // namespace Orvex
