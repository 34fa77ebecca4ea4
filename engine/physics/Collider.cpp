/*
 * Turns a collider's form into a Bullet shape and puts it into the physics world. A trigger, or a
 * collider without a live body, is loose: it gets a collision object of its own and a place in the
 * list of Physics. Any other joins its body's list and has the body reshape itself. Setters
 * detach, drop the Bullet objects, change the fields and attach again, while switching off keeps
 * the shape for the next time.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/Bullet.h"
#include "engine/physics/RigidBody.h"

namespace Engine {

Collider::Collider() {
    // Numbers start at 1 and are not reused when a collider goes; Physics builds its contact keys
    // from them.
    static uint32_t last = 0;
    _number = ++last;
}
Collider::~Collider() = default;

// What is set takes effect by attaching anew.
template <class Action>
void Collider::Change(Action change) {
    // Detaching comes before the change, as Detach reads _trigger to know where the collider was
    // put. It also comes before the resets, since the world or the body still points to these
    // objects.
    if (IsLive()) Detach();
    _object.reset();
    _shape.reset();
    _mesh.reset();
    change();
    if (IsLive()) Attach();
}

void Collider::SetForm(Form form, glm::vec3 size, glm::vec3 center) {
    Change([&] {
        _form = form;
        _size = size;
        _center = center;
    });
}
void Collider::SetBox(glm::vec3 size, glm::vec3 center) { SetForm(Form::Box, size, center); }
void Collider::SetSphere(float radius, glm::vec3 center) {
    // The size holds the diameter, which NewShape halves again.
    SetForm(Form::Sphere, glm::vec3(2 * radius), center);
}
void Collider::SetCapsule(float radius, float height, glm::vec3 center) {
    SetForm(Form::Capsule, {2 * radius, height, 2 * radius}, center);
}
void Collider::SetMesh(std::vector<glm::vec3> vertices, std::vector<int> triangles) {
    Change([&] {
        _vertices = std::move(vertices);
        _triangles = std::move(triangles);
        _form = Form::Mesh;
        _center = glm::vec3(0);
    });
}

std::optional<float> Collider::SphereRadius() const {
    return _form == Form::Sphere ? std::optional(_size.x / 2) : std::nullopt;
}

Bounds Collider::WorldBounds() const {
    if (!_isAttached) return {};
    btVector3 low, high;
    // Uses the node's present placement instead of _object, which a part of a body need not have.
    _shape->getAabb(PlacementOf(Host(), _center), low, high);
    return {FromBullet(low), FromBullet(high)};
}

void Collider::SetTrigger(bool trigger) {
    if (trigger != _trigger) Change([&] { _trigger = trigger; });
}

void Collider::SetMaterial(float friction, float bounciness) {
    Change([&] {
        _friction = friction;
        _bounciness = bounciness;
    });
}

void Collider::OnEnable() { Attach(); }

void Collider::OnDisable() {
    // Contacts must end first: Detach clears _body, and the body's handlers would then not hear of
    // it.
    _physics->Forget(*this);
    Detach();
}

// It is kept while the collider is off.
void Collider::MakeShape() {
    // Bullet's triangle meshes are for things that stand still, so triggers and parts of bodies
    // get a convex hull.
    const bool isSolid = _form == Form::Mesh && !_trigger && !_body && !_triangles.empty();
    // An old shape is kept unless its kind no longer fits, as when a mesh has come under a body
    // while it was off.
    if (_shape && isSolid == bool(_mesh)) return;
    _object.reset();
    _shape.reset();
    _mesh.reset();
    if (isSolid)
        _mesh = std::make_unique<btTriangleIndexVertexArray>(
            static_cast<int>(_triangles.size() / 3), _triangles.data(), 3 * static_cast<int>(sizeof(int)),
            static_cast<int>(_vertices.size()), &_vertices.data()->x, static_cast<int>(sizeof(glm::vec3)));
    _shape = NewShape();
}

std::unique_ptr<btCollisionShape> Collider::NewShape() const {
    switch (_form) {
        case Form::Box:
            // Bullet takes half the edge lengths here.
            return std::make_unique<btBoxShape>(ToBullet(_size / 2.0f));
        case Form::Sphere:
            return std::make_unique<btSphereShape>(_size.x / 2);
        case Form::Capsule:
            // Bullet wants the height between the centres of the caps. Radius 0.5 and height 2
            // give 2 - 1 = 1; a height below the diameter gives 0, a sphere.
            return std::make_unique<btCapsuleShape>(_size.x / 2, std::max(0.0f, _size.y - _size.x));
        case Form::Mesh:
            break;
    }
    // The shape reads _vertices and _triangles through _mesh without a copy, so neither may change
    // while it lives.
    if (_mesh) return std::make_unique<btBvhTriangleMeshShape>(_mesh.get(), true);
    return std::make_unique<btConvexHullShape>(&_vertices.data()->x, static_cast<int>(_vertices.size()),
                                               static_cast<int>(sizeof(glm::vec3)));
}

void Collider::Attach() {
    _body = Host().GetInParents<RigidBody>();
    if (_body && !_body->IsLive()) _body = nullptr;
    bool loose = _trigger || !_body;
    // An empty mesh stays unattached, and Detach then finds nothing to remove.
    if (_form == Form::Mesh && _vertices.empty()) return;
    MakeShape();
    _isAttached = true;
    _shape->setLocalScaling(ToBullet(ShapeScale(Host())));
    if (!loose) {
        _body->_colliders.push_back(this);
        return _body->Reshape();
    }
    if (!_object) {
        _object = std::make_unique<btCollisionObject>();
        _object->setCollisionShape(_shape.get());
        _object->setUserPointer(this);
        _object->setFriction(_friction);
        _object->setRestitution(_bounciness);
        if (_trigger)
            _object->setCollisionFlags(_object->getCollisionFlags() |
                                       btCollisionObject::CF_NO_CONTACT_RESPONSE);
    }
    _object->setWorldTransform(PlacementOf(Host(), _center));
    _version = Host().TransformVersion();
    _moved = true;
    _physics->_world->dynamics.addCollisionObject(_object.get(), -1, -1);
    _place = _physics->_loose.size();
    _physics->_loose.push_back(this);
}

void Collider::Detach() {
    if (std::exchange(_isAttached, false) && (_trigger || !_body)) {
        _physics->_world->dynamics.removeCollisionObject(_object.get());
        std::vector<Collider*>& loose = _physics->_loose;
        // The last one takes the free place, so removal needs no search: taking A from A, B, C
        // leaves C, B.
        loose[_place] = loose.back();
        loose[_place]->_place = _place;
        loose.pop_back();
    } else if (_body && std::erase(_body->_colliders, this)) {
        _body->Reshape();
    }
    _body = nullptr;
}

void Collider::Place() {
    uint32_t version = Host().TransformVersion();
    if (version == _version) return;
    _version = version;
    btVector3 scale = ToBullet(ShapeScale(Host()));
    // The limit is a squared distance, so changes below about 0.0001 are passed over; a triangle
    // mesh would rebuild its tree for them.
    if (scale.distance2(_shape->getLocalScaling()) > 1e-8f) _shape->setLocalScaling(scale);
    _object->setWorldTransform(PlacementOf(Host(), _center));
    // The world refreshes the boxes of active objects only, and this one may be asleep.
    _physics->_world->dynamics.updateSingleAabb(_object.get());
    _moved = true;
}

}  // namespace Engine
