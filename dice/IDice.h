#pragma once

#include "engine/physics/RigidBody.h"
#include "engine/render/Bounds.h"

namespace Orvex {

// A die that the player picks up and throws; T is what it shows then.
template <class T>
class IDice {
public:
    virtual ~IDice() = default;
    virtual RigidBody& Rigidbody() const = 0;
    Node& Transform() const { return Rigidbody().Host(); }
    virtual bool BeingDragged() const = 0;
    virtual bool IsSettled() const = 0;
    virtual bool ResultPositionSet() const { return false; }

    // The finger has come across it.
    virtual void DraggedOverDice(const Ray& ray) = 0;
    virtual void SetLeadDiceOffset(const glm::vec3& offset) = 0;
    virtual T GetResults() const = 0;

    bool IsBonusDice = false;
};

}  // namespace Orvex
