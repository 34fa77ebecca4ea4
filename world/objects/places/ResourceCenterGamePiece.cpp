/*
 * Builds the heap of a resource center from frozen bodies and finds out when the player hits it.
 * There are two ways in: pressing a piece, or a swipe that starts beside the heap and drags a ball
 * along an upright plane. Both end in Touched, which frees and scatters the pieces once and fires
 * ResourceTriggeredSignal. Later the pieces can still be dragged, thrown, or flung off the box.
 */
#include "world/objects/places/ResourceCenterGamePiece.h"

#include "engine/core/Euler.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Shapes.h"
#include "engine/text/Culture.h"
#include "engine/ui/CameraTouchLayer.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/media/SoundManager.h"
#include "world/looks/MapLook.h"

namespace Orvex {

static constexpr float kBallRadius = 1.2f;

// Where a swipe that begins beside the heap leads the ball: upright through the middle, across the view.
class SwipePlane : public TouchLayer {
public:
    bool active = true;

    // A finger on a body goes to that body, so pieces can be pressed; elsewhere the plane takes
    // it. While inactive it claims nothing.
    Node* Hit(glm::vec2 screen) override {
        const Camera* camera = Camera::Main(Scope());
        if (!active || !IsLive() || !camera) return nullptr;
        const Ray ray = camera->ScreenRay(screen);
        const auto hit = _physics->Raycast(ray.origin, ray.direction, camera->farClip);
        return hit && hit->collider->Body() ? &hit->collider->Body()->Host() : &Host();
    }
    std::optional<glm::vec3> PointAt(glm::vec2 screen) override {
        const Camera* camera = Camera::Main(Scope());
        if (!camera) return std::nullopt;
        const Ray ray = camera->ScreenRay(screen);
        // Dropping the height makes the plane upright however the camera is tilted. With across
        // (0, 0, 1), the plane 20 ahead and a ray (0, -0.6, 0.8), the distance is 20 / 0.8 = 25,
        // which puts the point 15 below the camera. Points behind the camera or past farClip are
        // refused.
        const glm::vec3 across = glm::normalize(camera->Host().Forward() * glm::vec3(1, 0, 1));
        const float distance =
            glm::dot(Host().Position() - ray.origin, across) / glm::dot(ray.direction, across);
        return distance > 0 && distance < camera->farClip ? std::optional(ray.At(distance)) : std::nullopt;
    }

private:
    Inject<Physics> _physics;
};

// Where the player holds a piece, it follows the finger; let go, it keeps its speed.
class PhysicsGamePiece : public Component {
public:
    HandlerList<> pressed;

    void OnStart() override {
        Host().Add<PressGesture>().Pressed.Add(*this, [this] {
            // Runs first, because the handler may unfreeze the piece. If the heap can't be hit,
            // the piece stays frozen and isn't made kinematic.
            pressed.Run();
            if (!Body().IsFrozen()) Body().SetKinematic(true);
        });
        Host().Add<ReleaseGesture>().Released.Add(*this, [this] {
            if (!Body().IsKinematic()) return;
            Body().SetKinematic(false);
            // The way since the last fixed step becomes a speed: 0.2 units in a step of 0.02 s
            // give 10 units per second.
            Body().AddForce((Host().Position() - _before) / Loop().clock.fixedStep,
                            ForceMode::VelocityChange);
        });
        Host().Add<TransformGesture>();
        Host().Add<DragMover>();
    }
    void OnFixedUpdate() override { _before = Host().Position(); }

private:
    RigidBody& Body() { return *Host().Get<RigidBody>(); }
    glm::vec3 _before{0};
};

void ResourceCenterGamePiece::OnStart() {
    const auto mesh = _look->Model(&MapModels::PieceOf, resource);
    for (const MapModels::Piece& piece : MapModels::HeapOf(resource)) AddPiece(piece, mesh);

    Node& plane = Host().AddChild("SwipePlane");
    plane.SetLocalPosition({0, 3, 0});
    _plane = plane.Add<SwipePlane>();
    // ToggleColliders may have been called before the plane existed; its choice was kept in
    // _active and is applied here.
    _plane->active = _active;
    _plane->MoveToFront();
    plane.Add<TransformGesture>();

    Node& ball = _look->Put(Host(), _look->Model(&Shapes::Sphere, kBallRadius, 16), Use::Now);
    ball.SetActive(false);
    _wreckingBall = ball;
}

void ResourceCenterGamePiece::AddPiece(const MapModels::Piece& piece, const std::shared_ptr<Mesh>& mesh) {
    Node& node = _look->Put(Host(), mesh, Use::Now);
    node.SetName("Piece");
    node.SetLocalPosition(piece.at);
    node.SetLocalRotation(FromEuler(piece.turn));
    auto& collider = node.Add<Collider>();
    const bool round = resource == Resource::WOOL || resource == Resource::ORE;
    round ? collider.SetSphere(1.45f) : collider.SetBox(MapModels::PieceSize(resource) * 0.97f);
    collider.SetMaterial(0.7f, 0.25f);
    auto& body = node.Add<RigidBody>();
    body.SetDensity(1.5f);
    body.SetFrozen(true);
    _pieces.push_back(body);
    node.Add<PhysicsGamePiece>().pressed.Add(*this, [this, &node] { Touched(node.Position()); });
}

// With 9.81, logs as long as houses would sink like feathers.
void ResourceCenterGamePiece::OnEnable() {
    // Gravity is shared by the whole physics world, so the old value is kept and put back in
    // OnDisable.
    _gravity = std::exchange(_physics->gravity, glm::vec3(0, -30, 0));
}
void ResourceCenterGamePiece::OnDisable() { _physics->gravity = _gravity; }

void ResourceCenterGamePiece::ToggleColliders(bool enable) {
    _active = enable;
    if (_plane) _plane->active = enable;
}

// The ball's way is searched, not only where it stands: a fast swipe would pass through.
void ResourceCenterGamePiece::OnFixedUpdate() {
    const auto& touches = _plane->Host().Get<TransformGesture>()->Touches();
    const auto at = _active && !touches.empty() ? _plane->PointAt(touches[0].position) : std::nullopt;
    // Read before the ball is switched on below. On the first step of a swipe the old position is
    // left over from an earlier one, and a search from there could hit the heap by mistake.
    const bool follows = _wreckingBall->Active();
    const glm::vec3 from = _wreckingBall->Position();
    _wreckingBall->SetActive(at.has_value());
    if (!at) return;
    _wreckingBall->SetPosition(*at);
    const glm::vec3 way = *at - from;
    if (!follows || _hit || glm::length(way) < 1e-4f) return;
    const auto hit = _physics->SphereCast(from, kBallRadius, glm::normalize(way), glm::length(way));
    // Passes on the ball's center at the moment of contact, not the finger's place, so the burst
    // starts where the ball met the heap.
    if (hit && hit->collider->Host().IsBelow(Host())) Touched(from + glm::normalize(way) * hit->distance);
}

void ResourceCenterGamePiece::Touched(glm::vec3 from) {
    // _active is tested first, so a touch while the heap is off doesn't use up the one hit.
    if (!_active || std::exchange(_hit, true)) return;
    for (auto& body : _pieces) {
        body->SetFrozen(false);
        // The force grows with the mass, so heavy pieces aren't left behind by light ones.
        body->AddExplosionForce(body->Mass() * 500, from, 10);
        body->SetAngularVelocity({0, body->Host().Position().x > from.x ? 7 : -7, 0});
    }
    const std::string kind = resource == Resource::GOLD ? "coin" : ToLower(EnumText(resource));
    if (_sound) _sound->PlaySfx("rg_resource_gather_swipe", kind);
    Fire(ResourceTriggeredSignal{});
}

void ResourceCenterGamePiece::Fling(const Node& box) {
    const Node& host = Host();
    for (auto& body : _pieces) {
        // Pieces that were never touched are still frozen and wouldn't move without this.
        body->SetFrozen(false);
        body->drag = 1;
        body->AddExplosionForce(body->Mass() * 500, host.Position(), 30, 5);
        // Pieces are parted by their side of the box along the world's x axis: one at x = 3 with
        // the box at 1 is pushed along the heap's right, one at 0 to its left.
        const float side = body->Host().Position().x > box.Position().x ? 1.f : -1.f;
        body->AddForce(host.Right() * 10.f * side + body->Host().Forward(), ForceMode::Acceleration);
        body->AddForce(host.Forward() * -30.f, ForceMode::VelocityChange);
    }
}

}  // namespace Orvex
