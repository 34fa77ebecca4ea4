#pragma once

#include "engine/core/Component.h"

namespace Engine {
class Camera;
}

namespace Orvex {

// Glides between all of somebody and their face.
class CharacterCreationCamera : public Component {
public:
    void SetNear(float near) { _near = near; }  // from 0 to 1

    void OnJoin() override;
    void OnUpdate() override;

private:
    void Place();

    Ref<Camera> _camera;
    float _near = 0, _now = 0, _velocity = 0;
};

}  // namespace Orvex
