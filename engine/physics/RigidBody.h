#pragma once

#include "engine/core/Component.h"
#include "engine/physics/Physics.h"

class btCompoundShape;
class btRigidBody;
class btTransform;

namespace Engine {

// How a force or torque acts: over the step, once; divided by the mass or not.
enum class ForceMode : uint8_t { Force, Acceleration, Impulse, VelocityChange };

// Moves its node by the laws of motion; its shape are the colliders on the node and below. Whoever moves the
// node moves the body.
class RigidBody : public Component, public ContactEvents {
public:
    RigidBody();
    ~RigidBody() override;

    float drag = 0, angularDrag = 0.05f;
    float maxDepenetrationVelocity = 10;  // how fast it may be pushed out of others
    bool useGravity = true;

    glm::vec3 Velocity() const;
    void SetVelocity(glm::vec3 velocity);
    glm::vec3 AngularVelocity() const;  // radians per second
    void SetAngularVelocity(glm::vec3 velocity);

    float Mass() const { return _mass; }
    void SetMass(float mass);
    void SetDensity(float density);  // of the boxes around its colliders
    void SetCenterOfMass(glm::vec3 local);
    void ResetCenterOfMass();  // where its colliders put it

    // Moved by its node alone; others bounce off it. Loses its speed.
    bool IsKinematic() const { return _kinematic; }
    void SetKinematic(bool kinematic);

    void SetFrozen(glm::bvec3 position, glm::bvec3 rotation);
    void SetFrozen(bool frozen) { SetFrozen(glm::bvec3(frozen), glm::bvec3(frozen)); }
    bool IsFrozen() const { return glm::all(_frozenPosition) && glm::all(_frozenRotation); }

    void AddForce(glm::vec3 force, ForceMode mode = ForceMode::Force);
    void AddTorque(glm::vec3 torque, ForceMode mode = ForceMode::Force);
    // Away from the position, weaker with the distance and gone at the radius; `upwards` puts its origin that
    // much lower.
    void AddExplosionForce(float force, glm::vec3 position, float radius, float upwards = 0,
                           ForceMode mode = ForceMode::Force);

    void Sleep();
    void WakeUp();
    bool IsSleeping() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Collider;
    friend class Physics;

    void Reshape();
    void ApplyMass();
    void Place();
    void BeforeStep(float seconds);
    void AfterStep(float seconds);

    Inject<Physics> _physics;
    std::vector<Collider*> _colliders;
    std::unique_ptr<btCompoundShape> _compound;
    std::unique_ptr<btTransform> _offset;  // from the node to the centre of mass
    std::unique_ptr<btRigidBody> _body;
    std::optional<glm::vec3> _centerOfMass;
    glm::vec3 _scale{1}, _before{0};
    glm::bvec3 _frozenPosition{false}, _frozenRotation{false};
    float _mass = 1;
    uint32_t _version = 0;
    bool _kinematic = false, _inWorld = false;
};

}  // namespace Engine
