#pragma once

// For this folder's .cpp files only.
#include <btBulletDynamicsCommon.h>

#include "engine/core/Node.h"
#include "engine/physics/Physics.h"

namespace Engine {

inline btVector3 ToBullet(const glm::vec3& v) { return {v.x, v.y, v.z}; }
inline glm::vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline glm::quat FromBullet(const btQuaternion& q) { return glm::quat(q.w(), q.x(), q.y(), q.z()); }

// Where a point of the node stands, turned as the node is.
inline btTransform PlacementOf(const Node& node, const glm::vec3& point = glm::vec3(0)) {
    glm::quat turn = node.Rotation();
    return btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), ToBullet(node.ToWorld(point)));
}
// Never zero: no shape could grow from that again.
inline glm::vec3 ShapeScale(const Node& node) { return glm::max(node.WorldScale(), 1e-4f); }

struct Physics::World {
    World();

    // Things that stand still have nothing to do with each other, nor have the parts of one body.
    struct Filter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    } filter;

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld dynamics{&dispatcher, &broadphase, &solver, &configuration};
};

}  // namespace Engine
