/*
 * Leads from a screen position into the world by a camera's ray. The touch layer casts it against
 * colliders and answers with the node or the point it hit, or with nothing. DragMover listens to
 * the gesture beside it and shifts its node between two points on a plane.
 */
#include "engine/ui/CameraTouchLayer.h"

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"

namespace Engine {

std::optional<CastHit> CameraTouchLayer::Cast(glm::vec2 screen) {
    auto* camera = Host().Get<Camera>();
    if (!camera || !camera->IsLive()) return std::nullopt;
    const Ray ray = camera->ScreenRay(screen);
    return _physics->Raycast(ray.origin, ray.direction, camera->farClip, layers);
}
Node* CameraTouchLayer::Hit(glm::vec2 screen) {
    const auto hit = Cast(screen);
    return hit ? &hit->collider->Host() : nullptr;
}
std::optional<glm::vec3> CameraTouchLayer::PointAt(glm::vec2 screen) {
    const auto hit = Cast(screen);
    return hit ? std::optional(hit->point) : std::nullopt;
}

void DragMover::OnStart() {
    if (auto* gesture = Host().Get<TransformGesture>()) gesture->Changed.Add(*this, &DragMover::Move);
}

void DragMover::Move() {
    const auto* gesture = Host().Get<TransformGesture>();
    const auto* camera = Camera::Main(Scope());
    if (!IsLive() || !gesture || !camera) return;
    const glm::vec3 at = Host().Position(),
                    across = normal == glm::vec3(0) ? camera->Host().Forward() : normal;
    const auto place = [&](glm::vec2 screen) -> std::optional<glm::vec3> {
        const Ray ray = camera->ScreenRay(screen);
        const float distance = glm::dot(at - ray.origin, across) / glm::dot(ray.direction, across);
        // Negated so that NaN, from a ray that lies within the plane, is refused as well.
        if (!(distance > 0 && distance < camera->farClip)) return std::nullopt;
        return ray.At(distance);
    };
    const auto from = place(gesture->PreviousScreenPosition()), to = place(gesture->ScreenPosition());
    // Moves by the difference, so the node keeps its distance from the finger instead of jumping
    // under it.
    if (from && to) Host().SetPosition(at + *to - *from);
}

}  // namespace Engine
