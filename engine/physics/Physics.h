#pragma once

#include <glm/vec3.hpp>
#include <limits>
#include <optional>
#include <vector>

#include "engine/core/Scoped.h"

class btCollisionObject;
class btManifoldPoint;

namespace Engine {

class Collider;
class RigidBody;

// What a collider and the body it belongs to tell of their contacts; both sides hear. Each enter has its
// exit, also when one side is switched off or destroyed.
struct ContactEvents {
    HandlerList<Collider&> collisionEntered;
    HandlerList<Collider&> triggerEntered, triggerExited;
};

struct CastHit {
    Collider* collider;
    glm::vec3 point, normal;
    float distance;
};

// The world of rigid bodies and colliders, stepped by the frame loop.
class Physics : public Service {
public:
    static constexpr int kAllLayers = -1;
    static constexpr float kFar = 10000;
    static constexpr int Mask(int layer) { return 1 << layer; }

    Physics();
    ~Physics() override;
    void OnCreate() override;
    void Step(float seconds);

    glm::vec3 gravity{0, -9.81f, 0};

    std::optional<CastHit> Raycast(glm::vec3 origin, glm::vec3 direction, float length = kFar,
                                   int layers = kAllLayers, bool triggersToo = true);
    // Every collider once, nearest first. Valid until the next cast.
    const std::vector<CastHit>& RaycastAll(glm::vec3 origin, glm::vec3 direction, float length = kFar,
                                           int layers = kAllLayers, bool triggersToo = true) {
        return Cast(0, origin, direction, length, layers, triggersToo);
    }
    std::optional<CastHit> SphereCast(glm::vec3 origin, float radius, glm::vec3 direction,
                                      float length = kFar, int layers = kAllLayers, bool triggersToo = true);

private:
    friend class Collider;
    friend class RigidBody;
    struct World;
    struct Hits;

    struct Contact {
        uint64_t key;
        Collider* sides[2];
        bool trigger;
        bool told[2] = {false, false};
        bool operator<(const Contact& other) const { return key < other.key; }
        bool operator==(const Contact& other) const { return key == other.key; }
    };

    void Place();  // takes over what was moved by others
    const std::vector<CastHit>& Cast(float radius, glm::vec3 origin, glm::vec3 direction, float length,
                                     int layers, bool triggersToo);
    void CollectContacts();
    void TellContacts();
    Contact* Find(uint64_t key);
    void Enter(const Contact& contact);
    void Exit(uint64_t key);
    void Forget(Collider& collider);
    static void Tell(Collider& self, Collider& other, HandlerList<Collider&> ContactEvents::*event);
    static Collider* ColliderAt(const btCollisionObject& object, int part, int index);

    std::unique_ptr<World> _world;
    std::vector<RigidBody*> _bodies;
    std::vector<Collider*> _loose;                        // those that are no part of a body's shape
    std::vector<Contact> _contacts, _touching, _changes;  // sorted
    std::vector<CastHit> _hits;
};

}  // namespace Engine
