/*
 * Keeps a Bullet body and its scene node in the same place, whichever of the two was moved.
 * OnEnable enters the body into the world and has the live colliders below attach anew; Reshape
 * builds the Bullet shape from them, and ApplyMass derives inertia, flags and locks. BeforeStep
 * carries moves of the node into the body, and AfterStep writes the simulated pose back. Both ways
 * go through _offset, as Bullet places a body by its centre of mass. _version is the node's
 * transform version last dealt with, which tells moves by others from the body's own.
 */
#include "engine/physics/RigidBody.h"

#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"

namespace Engine {

static btVector3 Free(const glm::bvec3& frozen) { return ToBullet(glm::vec3(glm::not_(frozen))); }

RigidBody::RigidBody()
    : _compound(std::make_unique<btCompoundShape>()),
      _offset(std::make_unique<btTransform>(btTransform::getIdentity())),
      _body(std::make_unique<btRigidBody>(1.0f, nullptr, _compound.get(), btVector3(1, 1, 1))) {
    _body->setUserPointer(this);
    // Otherwise addRigidBody would give the body the world's gravity; BeforeStep sets it per body
    // instead, which lets useGravity work.
    _body->setFlags(_body->getFlags() | BT_DISABLE_WORLD_GRAVITY);
    _body->setSleepingThresholds(0.1f, 0.1f);
}
RigidBody::~RigidBody() = default;

void RigidBody::OnEnable() {
    _physics->_bodies.push_back(this);
    Reshape();
    _physics->_world->dynamics.addRigidBody(_body.get(), -1, -1);
    _inWorld = true;
    for (Collider* collider : Host().GetAllInChildren<Collider>()) {
        if (!collider->IsLive()) continue;
        collider->Detach();
        collider->Attach();
    }
}

void RigidBody::OnDisable() {
    std::erase(_physics->_bodies, this);
    _physics->_world->dynamics.removeRigidBody(_body.get());
    _inWorld = false;
    // Some may meanwhile stand elsewhere in the tree.
    std::vector<Ref<Collider>> parts(_colliders.begin(), _colliders.end());
    std::copy_if(_physics->_loose.begin(), _physics->_loose.end(), std::back_inserter(parts),
                 [this](Collider* collider) { return collider->_body == this; });
    for (Ref<Collider>& collider : parts) {
        if (collider) _physics->Forget(*collider);
        // Forget can run exit handlers, which may destroy the collider or give it another body;
        // hence the test after it.
        if (!collider || collider->_body != this) continue;
        collider->Detach();
        collider->Attach();
    }
}

void RigidBody::Reshape() {
    auto& dynamics = _physics->_world->dynamics;
    // The body is out of the world while its shape and flags change, so that Bullet keeps no data
    // of the old shape.
    if (_inWorld) dynamics.removeRigidBody(_body.get());
    while (_compound->getNumChildShapes() > 0) _compound->removeChildShapeByIndex(0);

    _scale = ShapeScale(Host());
    const btTransform toBody = PlacementOf(Host()).inverse();
    _offset->setIdentity();
    btCollisionShape* shape = _compound.get();
    // A lone collider lends its shape directly, with its own centre as the centre of mass. A mesh,
    // or a centre of mass set by hand, goes through the compound.
    if (_colliders.size() == 1 && !_centerOfMass && _colliders[0]->_form != Collider::Form::Mesh) {
        shape = _colliders[0]->_shape.get();
        *_offset = toBody * PlacementOf(_colliders[0]->Host(), _colliders[0]->_center);
    } else {
        // The centre of mass is the mean of the box centres weighted by box volume: volume 1 at x
        // = 0 and volume 3 at x = 4 give 12 / 4 = 3. With no volume at all it stays at the node's
        // origin.
        btVector3 center(0, 0, 0);
        float volume = 0;
        for (Collider* collider : _colliders) {
            btTransform place = toBody * PlacementOf(collider->Host(), collider->_center);
            btVector3 low, high;
            collider->_shape->getAabb(place, low, high);
            btVector3 size = high - low;
            float part = size.x() * size.y() * size.z();
            center += (low + high) / 2 * part;
            volume += part;
        }
        if (_centerOfMass)
            _offset->setOrigin(ToBullet(*_centerOfMass * _scale));
        else if (volume > 0)
            _offset->setOrigin(center / volume);
        for (Collider* collider : _colliders)
            _compound->addChildShape(
                _offset->inverse() * toBody * PlacementOf(collider->Host(), collider->_center),
                collider->_shape.get());
    }
    _body->setCollisionShape(shape);
    _body->setCenterOfMassTransform(PlacementOf(Host()) * *_offset);
    _version = Host().TransformVersion();
    if (!_colliders.empty()) {
        _body->setFriction(_colliders[0]->_friction);
        _body->setRestitution(_colliders[0]->_bounciness);
        // Fast bodies are stopped at what they would fly through.
        btVector3 low, high;
        // A box of 1 x 0.2 x 1 gives a thin of 0.1: moving further than that in a step turns on
        // the sweep, done with a sphere of radius 0.05.
        shape->getAabb(btTransform::getIdentity(), low, high);
        btVector3 half = (high - low) / 2;
        float thin = half[half.minAxis()];
        _body->setCcdMotionThreshold(thin);
        _body->setCcdSweptSphereRadius(thin / 2);
    }
    ApplyMass();
    if (_inWorld) dynamics.addRigidBody(_body.get(), -1, -1);
}

void RigidBody::ApplyMass() {
    btVector3 inertia(_mass, _mass, _mass);
    if (!_colliders.empty()) _body->getCollisionShape()->calculateLocalInertia(_mass, inertia);
    _body->setMassProps(_kinematic ? 0 : _mass, inertia);
    // Has to follow setMassProps, which marks a body of mass 0 as static; a kinematic body must
    // carry the kinematic flag alone.
    int flags = _body->getCollisionFlags() &
                ~(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_KINEMATIC_OBJECT);
    _body->setCollisionFlags(_kinematic ? flags | btCollisionObject::CF_KINEMATIC_OBJECT : flags);
    _body->updateInertiaTensor();
    _body->setLinearFactor(Free(_frozenPosition));
    _body->setAngularFactor(Free(_frozenRotation));
}

glm::vec3 RigidBody::Velocity() const { return FromBullet(_body->getLinearVelocity()); }
void RigidBody::SetVelocity(glm::vec3 velocity) {
    if (_kinematic) return;
    _body->setLinearVelocity(ToBullet(velocity) * _body->getLinearFactor());
    WakeUp();
}
glm::vec3 RigidBody::AngularVelocity() const { return FromBullet(_body->getAngularVelocity()); }
void RigidBody::SetAngularVelocity(glm::vec3 velocity) {
    if (_kinematic) return;
    _body->setAngularVelocity(ToBullet(velocity) * _body->getAngularFactor());
    WakeUp();
}

void RigidBody::SetMass(float mass) {
    // Bullet takes mass 0 for an immovable body, so the mass is kept above it.
    _mass = std::max(mass, 1e-4f);
    ApplyMass();
}
// Works once, with the colliders present now; ones added later don't change the mass. Without any
// volume the mass stays as it was.
void RigidBody::SetDensity(float density) {
    float volume = 0;
    for (Collider* collider : _colliders) {
        btVector3 low, high;
        collider->_shape->getAabb(btTransform::getIdentity(), low, high);
        btVector3 size = high - low;
        volume += size.x() * size.y() * size.z();
    }
    if (volume > 0) SetMass(density * volume);
}
void RigidBody::SetCenterOfMass(glm::vec3 local) {
    _centerOfMass = local;
    if (IsLive()) Reshape();
}
void RigidBody::ResetCenterOfMass() {
    _centerOfMass.reset();
    if (IsLive()) Reshape();
}

void RigidBody::SetKinematic(bool kinematic) {
    if (kinematic == _kinematic) return;
    _kinematic = kinematic;
    ApplyMass();
    _body->setLinearVelocity(btVector3(0, 0, 0));
    _body->setAngularVelocity(btVector3(0, 0, 0));
    WakeUp();
}

void RigidBody::SetFrozen(glm::bvec3 position, glm::bvec3 rotation) {
    if (position == _frozenPosition && rotation == _frozenRotation) return;
    _frozenPosition = position;
    _frozenRotation = rotation;
    ApplyMass();
    // Passing the speeds through their setters strips the newly frozen axes: (3, 4, 0) with x
    // frozen becomes (0, 4, 0).
    SetVelocity(Velocity());
    SetAngularVelocity(AngularVelocity());
}

void RigidBody::AddForce(glm::vec3 force, ForceMode mode) {
    if (_kinematic) return;
    WakeUp();
    bool perMass = mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange;
    // Bullet divides by the mass, so multiplying first cancels it: acceleration 12 at mass 2 is
    // force 24.
    btVector3 push = ToBullet(force) * (perMass ? _mass : 1);
    if (mode == ForceMode::Force || mode == ForceMode::Acceleration)
        _body->applyCentralForce(push);
    else
        _body->applyCentralImpulse(push);
}

void RigidBody::AddTorque(glm::vec3 torque, ForceMode mode) {
    if (_kinematic) return;
    WakeUp();
    btVector3 turn = ToBullet(torque);
    if (mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange)
        turn = _body->getInvInertiaTensorWorld().inverse() * turn;
    if (mode == ForceMode::Force || mode == ForceMode::Acceleration)
        _body->applyTorque(turn);
    else
        _body->applyTorqueImpulse(turn);
}

void RigidBody::AddExplosionForce(float force, glm::vec3 position, float radius, float upwards,
                                  ForceMode mode) {
    glm::vec3 center = FromBullet(_body->getCenterOfMassPosition());
    float distance = glm::distance(center, position);
    // A radius of 0 or less means no limit and no weakening. Otherwise force 10 with radius 4 at
    // distance 1 leaves 7.5.
    if (radius > 0 && distance >= radius) return;
    glm::vec3 away = center - position + glm::vec3(0, upwards, 0);
    if (glm::length(away) < 1e-5f) away = {0, 1, 0};
    AddForce(glm::normalize(away) * force * (radius > 0 ? 1 - distance / radius : 1), mode);
}

void RigidBody::Sleep() {
    _body->setLinearVelocity(btVector3(0, 0, 0));
    _body->setAngularVelocity(btVector3(0, 0, 0));
    _body->clearForces();
    _body->forceActivationState(ISLAND_SLEEPING);
}
void RigidBody::WakeUp() {
    // Forced, because the plain setter can't leave DISABLE_DEACTIVATION, the state that keeps a
    // kinematic body from falling asleep.
    _body->forceActivationState(_kinematic ? DISABLE_DEACTIVATION : ACTIVE_TAG);
    _body->setDeactivationTime(0);
}
bool RigidBody::IsSleeping() const { return _body->getActivationState() == ISLAND_SLEEPING; }

void RigidBody::Place() {
    uint32_t version = Host().TransformVersion();
    if (version == _version) return;
    _version = version;
    if (glm::distance(ShapeScale(Host()), _scale) > 1e-4f) {
        for (Collider* collider : _colliders)
            collider->_shape->setLocalScaling(ToBullet(ShapeScale(collider->Host())));
        Reshape();
    }
    btTransform place = PlacementOf(Host()) * *_offset;
    const btTransform& now = _body->getWorldTransform();
    // The version may also change while the place stays the same, and that must not wake the body.
    // abs, because q and -q are the same rotation.
    bool moved = place.getOrigin().distance2(now.getOrigin()) > 1e-8f ||
                 std::abs(place.getRotation().dot(now.getRotation())) < 1 - 1e-6f;
    if (!moved) return;
    _body->setCenterOfMassTransform(place);
    // Casts before the next step would otherwise search the old bounding box.
    if (_inWorld) _physics->_world->dynamics.updateSingleAabb(_body.get());
    WakeUp();
}

void RigidBody::BeforeStep(float seconds) {
    Place();
    btVector3 gravity = useGravity ? ToBullet(_physics->gravity) : btVector3(0, 0, 0);
    // Only a change wakes the body here; waking it on every step would never let it sleep.
    if (gravity != _body->getGravity()) {
        _body->setGravity(gravity);
        WakeUp();
    }
    if (_kinematic || IsSleeping()) return;
    // Clamped at 0 so that strong drag stops the body and doesn't turn it round: drag 100 over
    // 0.02 seconds would give -1.
    _body->setLinearVelocity(_body->getLinearVelocity() * std::max(0.0f, 1 - drag * seconds));
    _body->setAngularVelocity(_body->getAngularVelocity() * std::max(0.0f, 1 - angularDrag * seconds));
    _before = FromBullet(_body->getCenterOfMassPosition());
}

void RigidBody::AfterStep(float seconds) {
    if (_kinematic || IsSleeping()) return;
    btTransform place = _body->getWorldTransform();
    // What its speed doesn't explain is the push out of others.
    glm::vec3 moved = _before + Velocity() * seconds;
    glm::vec3 push = FromBullet(place.getOrigin()) - moved;
    // At 10 per second and a step of 0.02 seconds, a push of 0.5 is cut to 0.2.
    if (float length = glm::length(push), most = maxDepenetrationVelocity * seconds; length > most) {
        place.setOrigin(ToBullet(moved + push * (most / length)));
        _body->setCenterOfMassTransform(place);
    }
    place = place * _offset->inverse();
    Host().SetPosition(FromBullet(place.getOrigin()));
    Host().SetRotation(FromBullet(place.getRotation()));
    _version = Host().TransformVersion();
}

}  // namespace Engine
