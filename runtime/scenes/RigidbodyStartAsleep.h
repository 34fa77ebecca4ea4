#pragma once

#include "engine/core/Node.h"
#include "engine/physics/RigidBody.h"

namespace Orvex {

// Beside a rigid body: it hangs where it is until something hits it.
class RigidbodyStartAsleep : public Component {
public:
    void OnCreate() override {
        auto* body = Host().Get<RigidBody>();
        if (!body) return;
        body->useGravity = false;
        body->Sleep();
        body->collisionEntered.Add(*this, [body] { body->useGravity = true; });
    }
};

}  // namespace Orvex
