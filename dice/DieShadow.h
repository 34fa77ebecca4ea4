#pragma once

#include "engine/core/Component.h"

namespace Engine {
class ModelKit;
class Physics;
}  // namespace Engine

namespace Orvex {

// Lies straight below a die in the air, whatever the light: so one sees where it is. A child of the die.
class DieShadow : public Component {
public:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Inject<ModelKit> _kit;
    Inject<Physics> _physics;
    Ref<Node> _spot;
};

}  // namespace Orvex
