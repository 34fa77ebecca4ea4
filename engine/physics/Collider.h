#pragma once

#include "engine/core/Component.h"
#include "engine/physics/Physics.h"
#include "engine/render/Bounds.h"

class btCollisionObject;
class btCollisionShape;
class btTriangleIndexVertexArray;

namespace Engine {

// A solid shape or, as a trigger, a volume that only notices. It belongs to the rigid body that is on its
// node or above when it is switched on; without one it stands still, but may be moved. A box of size 1 unless
// set.
class Collider : public Component, public ContactEvents {
public:
    Collider();
    ~Collider() override;

    void SetBox(glm::vec3 size, glm::vec3 center = glm::vec3(0));
    void SetSphere(float radius, glm::vec3 center = glm::vec3(0));
    void SetCapsule(float radius, float height, glm::vec3 center = glm::vec3(0));  // upright
    // Three indices a triangle. As a trigger or part of a body it takes the form of its convex hull.
    void SetMesh(std::vector<glm::vec3> vertices, std::vector<int> triangles);

    std::optional<float> SphereRadius() const;  // unscaled; none for other forms
    // In the world; empty while it is switched off.
    Bounds WorldBounds() const;

    bool IsTrigger() const { return _trigger; }
    void SetTrigger(bool trigger);
    void SetMaterial(float friction, float bounciness);
    RigidBody* Body() const { return _body; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    friend class RigidBody;
    enum class Form : uint8_t { Box, Sphere, Capsule, Mesh };

    template <class Action>
    void Change(Action change);
    void SetForm(Form form, glm::vec3 size, glm::vec3 center);
    void Attach();
    void Detach();
    void Place();
    void MakeShape();
    std::unique_ptr<btCollisionShape> NewShape() const;

    Inject<Physics> _physics;
    RigidBody* _body = nullptr;
    Form _form = Form::Box;
    glm::vec3 _size{1}, _center{0};
    std::vector<glm::vec3> _vertices;
    std::vector<int> _triangles;
    bool _trigger = false, _moved = false, _isAttached = false;
    float _friction = 0.6f, _bounciness = 0;
    uint32_t _number = 0;
    uint32_t _version = 0;
    size_t _place = 0;  // among the loose ones
    std::unique_ptr<btTriangleIndexVertexArray> _mesh;
    std::unique_ptr<btCollisionShape> _shape;
    std::unique_ptr<btCollisionObject> _object;  // while it is loose, or was so when it was last on
};

}  // namespace Engine
