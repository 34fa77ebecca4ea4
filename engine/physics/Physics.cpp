/*
 * Steps the Bullet world, tells colliders and bodies which contacts began or ended, and answers
 * ray and sphere casts. A step carries moved nodes into Bullet, simulates, lets the bodies take
 * over the results, and then compares the touching pairs with the known contacts. Handlers run
 * last and may switch off or destroy colliders, so contacts are looked up by key again after each
 * call. Casts place moved nodes first, so they see the present scene without a step.
 */
#include "engine/physics/Physics.h"

#include "engine/core/Log.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace Engine {

// The user pointer of a Bullet body is a RigidBody, that of any other object a Collider. A trigger
// gives the body it belongs to, or null if it has none.
static RigidBody* BodyOf(const btCollisionObject& object) {
    if (btRigidBody::upcast(&object)) return static_cast<RigidBody*>(object.getUserPointer());
    return static_cast<Collider*>(object.getUserPointer())->Body();
}

bool Physics::World::Filter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
    // Two loose colliders without a body both give null and are equal, so they make no pair; nor
    // does a trigger with its own body.
    return BodyOf(*static_cast<btCollisionObject*>(a->m_clientObject)) !=
           BodyOf(*static_cast<btCollisionObject*>(b->m_clientObject));
}

Physics::World::World() {
    // This is a global of Bullet, so it holds for all its worlds in the process.
    gDeactivationTime = 0.5f;
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    // Boxes of sleeping objects are then not refreshed in a step, which is why Collider::Place
    // updates them itself.
    dynamics.setForceUpdateAllAabbs(false);
    // Overlaps are pushed apart without adding that push to the velocity, so bodies do not jump
    // out of each other.
    dynamics.getSolverInfo().m_splitImpulse = true;
}

Physics::Physics() : _world(std::make_unique<World>()) {}
Physics::~Physics() = default;

void Physics::OnCreate() { Loop().physics.Add(*this, &Physics::Step); }

void Physics::Place() {
    for (Collider* collider : _loose) collider->Place();
    for (RigidBody* body : _bodies) body->Place();
}

void Physics::Step(float seconds) {
    for (Collider* collider : _loose) {
        collider->Place();
        // The flag also remembers moves that a cast has already placed since the last step.
        bool moved = std::exchange(collider->_moved, false);
        // Bullet skips pairs in which neither side is active. A collider that moved is active for
        // this step, so its contacts with sleeping bodies are found; one at rest costs nothing.
        collider->_object->forceActivationState(moved ? ACTIVE_TAG : ISLAND_SLEEPING);
    }
    for (RigidBody* body : _bodies) body->BeforeStep(seconds);
    // With 0 substeps Bullet takes the whole time as one step and does not interpolate.
    _world->dynamics.stepSimulation(seconds, 0);
    for (RigidBody* body : _bodies) body->AfterStep(seconds);
    CollectContacts();
    // Handlers may change _loose and _bodies, so they must not run inside the loops above.
    TellContacts();
}

// --- Contacts

Collider* Physics::ColliderAt(const btCollisionObject& object, int part, int index) {
    if (!btRigidBody::upcast(&object)) return static_cast<Collider*>(object.getUserPointer());
    auto& colliders = static_cast<RigidBody*>(object.getUserPointer())->_colliders;
    if (colliders.empty()) return nullptr;
    // Bullet names a child of a compound shape by part -1 and its index, which is also the place
    // in _colliders. Otherwise, as for a body of one plain shape, the first collider stands for
    // all.
    bool isPart = part < 0 && index >= 0 && index < static_cast<int>(colliders.size());
    return colliders[isPart ? index : 0];
}

void Physics::CollectContacts() {
    static constexpr float kTouching = 0.005f;
    _touching.clear();
    for (int i = 0; i < _world->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *_world->dispatcher.getManifoldByIndexInternal(i);
        for (int p = 0; p < manifold.getNumContacts(); ++p) {
            const btManifoldPoint& point = manifold.getContactPoint(p);
            Collider* a = ColliderAt(*manifold.getBody0(), point.m_partId0, point.m_index0);
            Collider* b = ColliderAt(*manifold.getBody1(), point.m_partId1, point.m_index1);
            if (!a || !b) continue;
            // Ordered by number, the pair has the same key whichever side Bullet names first.
            if (a->_number > b->_number) std::swap(a, b);
            bool trigger = a->_trigger || b->_trigger;
            // Numbers 3 and 5 with a trigger give 3 in the upper half and 5 * 2 + 1 = 11 in the
            // lower. Turning a side into a trigger thus ends one contact and begins another.
            uint64_t key = uint64_t{a->_number} << 32 | uint64_t{b->_number} << 1 | uint64_t{trigger};
            // A contact begins within 0.005, but a known one lasts as long as Bullet keeps a point
            // for it, so that it does not flicker at the limit.
            if (point.getDistance() <= kTouching || Find(key)) _touching.push_back({key, {a, b}, trigger});
        }
    }
    // A pair may have several points; sorting brings them together for unique and gives the order
    // that set_difference needs.
    std::sort(_touching.begin(), _touching.end());
    _touching.erase(std::unique(_touching.begin(), _touching.end()), _touching.end());
}

void Physics::TellContacts() {
    _changes.clear();
    // With 1 and 2 known and 2 and 3 touching, 1 ends and 3 begins. Ends are told before
    // beginnings.
    std::set_difference(_contacts.begin(), _contacts.end(), _touching.begin(), _touching.end(),
                        std::back_inserter(_changes));
    for (size_t i = 0; i < _changes.size(); ++i) Exit(_changes[i].key);
    _changes.clear();
    std::set_difference(_touching.begin(), _touching.end(), _contacts.begin(), _contacts.end(),
                        std::back_inserter(_changes));
    // Forget blanks the sides of a pending contact when a handler switches one of its colliders
    // off, and such contacts are passed over.
    for (size_t i = 0; i < _changes.size(); ++i)
        if (_changes[i].sides[0]) Enter(_changes[i]);
    _changes.clear();
}

Physics::Contact* Physics::Find(uint64_t key) {
    // Relies on _contacts being sorted by key. The pointer holds until _contacts next changes, so
    // it must not be kept across a handler.
    auto place = std::lower_bound(_contacts.begin(), _contacts.end(), key,
                                  [](const Contact& contact, uint64_t key) { return contact.key < key; });
    return place != _contacts.end() && place->key == key ? &*place : nullptr;
}

void Physics::Tell(Collider& self, Collider& other, HandlerList<Collider&> ContactEvents::*event) {
    Ref<Collider> alive[] = {self, other};
    // Taken before the first handler runs, which may detach the collider and so clear its body.
    Ref<RigidBody> body = self.Body();
    Log::Guard("a contact", [&] { (self.*event).Run(other); });
    if (alive[0] && alive[1] && body) Log::Guard("a contact", [&] { (body.Get()->*event).Run(other); });
}

// A handler may switch off or destroy either side. Who has heard of the contact then still hears of its end,
// the other side hears of neither.
void Physics::Enter(const Contact& begun) {
    // A copy, because begun lies in _changes, which Forget may blank while a handler runs.
    const Contact contact = begun;
    // Inserted in order and before anyone is told, so that a handler that switches a side off
    // finds the contact and ends it.
    _contacts.insert(std::upper_bound(_contacts.begin(), _contacts.end(), contact), contact);
    for (int side : {0, 1}) {
        Contact* now = Find(contact.key);
        if (!now) return;
        // Marked before the call: if this handler ends the contact, this side hears of the end,
        // while the other, still unmarked, hears nothing.
        now->told[side] = true;
        Tell(*contact.sides[side], *contact.sides[1 - side],
             contact.trigger ? &ContactEvents::triggerEntered : &ContactEvents::collisionEntered);
    }
}

void Physics::Exit(uint64_t key) {
    for (int side : {0, 1}) {
        Contact* now = Find(key);
        if (!now) return;
        if (!now->trigger) {
            // Solid contacts tell no end, but a body asleep on something that goes away must wake
            // to fall.
            if (RigidBody* body = now->sides[side]->Body()) body->WakeUp();
        } else if (std::exchange(now->told[side], false)) {
            // The mark was cleared before this call, so an Exit from within the handler does not
            // tell the side twice.
            Tell(*now->sides[side], *now->sides[1 - side], &ContactEvents::triggerExited);
        }
    }
    // Looked up once more, as a handler may have erased the contact or moved it within the list.
    if (Contact* now = Find(key)) _contacts.erase(_contacts.begin() + (now - _contacts.data()));
}

void Physics::Forget(Collider& collider) {
    auto hasPart = [&](const Contact& contact) {
        return contact.sides[0] == &collider || contact.sides[1] == &collider;
    };
    for (Contact& change : _changes)
        if (hasPart(change)) change.sides[0] = change.sides[1] = nullptr;
    // Exit runs handlers that may change _contacts, so the search starts anew each time instead of
    // keeping an iterator.
    for (;;) {
        auto contact = std::find_if(_contacts.begin(), _contacts.end(), hasPart);
        if (contact == _contacts.end()) return;
        Exit(contact->key);
    }
}

// --- Casts

struct Physics::Hits {
    std::vector<CastHit>& hits;
    int layers;
    bool triggersToo;

    void Add(const btCollisionObject& object, const btCollisionWorld::LocalShapeInfo* shape, glm::vec3 point,
             const btVector3& normal, float distance) {
        Collider* collider =
            ColliderAt(object, shape ? shape->m_shapePart : -1, shape ? shape->m_triangleIndex : -1);
        if (!collider || (collider->IsTrigger() && !triggersToo)) return;
        if (!(layers & Mask(collider->Host().Layer()))) return;
        // A collider may be reported several times, as for the triangles of a mesh; it keeps one
        // entry, the nearest.
        for (CastHit& hit : hits)
            if (hit.collider == collider) {
                if (distance < hit.distance) hit = {collider, point, FromBullet(normal), distance};
                return;
            }
        hits.push_back({collider, point, FromBullet(normal), distance});
    }
};

const std::vector<CastHit>& Physics::Cast(float radius, glm::vec3 origin, glm::vec3 direction, float length,
                                          int layers, bool triggersToo) {
    // The list is reused, so a result holds until the next cast.
    _hits.clear();
    // Written as a negation so that a length that is not a number also finds nothing.
    if (glm::length(direction) < 1e-6f || !(length > 0)) return _hits;
    // Keeps the end point finite when the length is infinite.
    length = std::min(length, kFar);
    direction = glm::normalize(direction);
    Place();
    Hits hits{_hits, layers, triggersToo};
    btVector3 from = ToBullet(origin), to = ToBullet(origin + direction * length);
    if (radius > 0) {
        struct Callback : btCollisionWorld::ConvexResultCallback {
            Callback(Hits& hits, float length) : hits(hits), length(length) {}
            btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool isWorld) override {
                btVector3 normal = result.m_hitNormalLocal;
                // Without isWorld the normal is in the object's own axes and must be turned into
                // the world.
                if (!isWorld) normal = result.m_hitCollisionObject->getWorldTransform().getBasis() * normal;
                hits.Add(*result.m_hitCollisionObject, result.m_localShapeInfo,
                         FromBullet(result.m_hitPointLocal), normal, result.m_hitFraction * length);
                // Returning 1 instead of the hit's fraction keeps the cast at full length, so
                // things farther on are reported too.
                return 1;
            }
            Hits& hits;
            float length;
        } callback(hits, length);
        // All bits are on, so Bullet sorts nothing out by group; Hits::Add checks layers and
        // triggers.
        callback.m_collisionFilterGroup = callback.m_collisionFilterMask = -1;
        btSphereShape sphere(radius);
        btTransform start(btQuaternion::getIdentity(), from), end(btQuaternion::getIdentity(), to);
        _world->dynamics.convexSweepTest(&sphere, start, end, callback);
    } else {
        struct Callback : btCollisionWorld::RayResultCallback {
            Callback(Hits& hits, glm::vec3 origin, glm::vec3 way) : hits(hits), origin(origin), way(way) {}
            btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool isWorld) override {
                btVector3 normal = result.m_hitNormalLocal;
                if (!isWorld) normal = result.m_collisionObject->getWorldTransform().getBasis() * normal;
                hits.Add(*result.m_collisionObject, result.m_localShapeInfo,
                         origin + way * result.m_hitFraction, normal,
                         result.m_hitFraction * glm::length(way));
                return 1;
            }
            Hits& hits;
            glm::vec3 origin, way;
        } callback(hits, origin, direction * length);
        callback.m_collisionFilterGroup = callback.m_collisionFilterMask = -1;
        _world->dynamics.rayTest(from, to, callback);
    }
    std::sort(_hits.begin(), _hits.end(),
              [](const CastHit& a, const CastHit& b) { return a.distance < b.distance; });
    return _hits;
}

std::optional<CastHit> Physics::Raycast(glm::vec3 origin, glm::vec3 direction, float length, int layers,
                                        bool triggersToo) {
    auto& hits = Cast(0, origin, direction, length, layers, triggersToo);
    // The hits are sorted by distance, so the first is the nearest. It is returned as a copy and
    // outlasts the next cast.
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}
std::optional<CastHit> Physics::SphereCast(glm::vec3 origin, float radius, glm::vec3 direction, float length,
                                           int layers, bool triggersToo) {
    // A radius of 0 or less makes this a plain ray.
    auto& hits = Cast(radius, origin, direction, length, layers, triggersToo);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

}  // namespace Engine
