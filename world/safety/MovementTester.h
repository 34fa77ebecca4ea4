#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class Governor;
class Map;

// Slides its node along a straight line and tells the governor about each step, to try its limits without
// walking. For development: whoever adds it sets the fields and lets it run.
class MovementTester : public Component {
public:
    glm::vec3 testEndPos{0};  // in the world
    float testDuration = 10;
    bool movementTest = false;

    float CurrSpeed() const { return _currSpeed; }  // scene units per second

    void OnEnable() override;
    void OnDisable() override { movementTest = false; }
    void OnUpdate() override;

private:
    Inject<Governor> _governor;
    Inject<Map> _map;
    glm::vec3 _testStartPos{0};
    float _testElapsedTime = 0, _currSpeed = 0;
};

}  // namespace Orvex
