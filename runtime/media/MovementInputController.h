#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// A joystick on the screen that walks the player about, for development.
class MovementInputController : public Component {
public:
    // Comes with every frame in which the joystick is held out of its middle.
    struct JoystickMovedSignal {
        float Angle;         // degrees, to the left from the right
        float Amplitude;     // the way of this frame
        glm::vec3 Rotation;  // in the world, in degrees
        float Speed;
    };
    float MoveSpeed = 10;

    void OnCreate() override;
    void OnUpdate() override;

private:
    void Follow(const Touch& touch);

    Slot<TouchArea> _devJoystick{this, "devJoystick"};
    glm::vec2 _axes{0};
};

}  // namespace Orvex
