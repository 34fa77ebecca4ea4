/*
 * Registers the camera with its scope's SceneRenderer and converts points between world and
 * viewport. The renderer is looked up on first use and then kept. View and Projection feed
 * WorldToViewport; ViewportRay inverts them, and ViewportToWorld walks along that ray.
 */
#include "engine/render/Camera.h"

#include "engine/core/Node.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"

#include <glm/gtc/matrix_transform.hpp>

namespace Engine {

SceneRenderer& Camera::Scene() const {
    if (!_scene) _scene = Scope().GetOrAdd<SceneRenderer>();
    return *_scene;
}
void Camera::OnEnable() { Scene().Add(*this); }
void Camera::OnDisable() {
    // Not through Scene(), which could create a renderer just to leave it.
    if (_scene) _scene->Remove(*this);
}

Camera* Camera::Main(Container& scope) { return scope.GetOrAdd<SceneRenderer>().MainCamera(); }

void Camera::Render() {
    if (target) Scene().Draw(*this, *target);
}

glm::ivec2 Camera::PixelSize() const { return target ? target->Size() : Scene().screenSize; }

float Camera::Aspect() const {
    glm::vec2 size = PixelSize();
    return fixedAspect.value_or(size.x / size.y);
}

glm::mat4 Camera::View() const {
    // The inverse of the node's rotation and position; its scale is left out.
    return glm::mat4_cast(glm::conjugate(Host().Rotation())) *
           glm::translate(glm::mat4(1), -Host().Position());
}

glm::mat4 Camera::Projection() const {
    if (fixedProjection) return *fixedProjection;
    const float aspect = Aspect(), height = orthographicSize, width = height * aspect;
    if (orthographic) return glm::orthoLH_NO(-width, width, -height, height, nearClip, farClip);
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearClip, farClip);
}

glm::vec3 Camera::WorldToViewport(const glm::vec3& point) const {
    glm::vec4 seen = View() * glm::vec4(point, 1), clip = Projection() * seen;
    return {glm::vec2(clip) / clip.w * 0.5f + 0.5f, seen.z};
}

Ray Camera::ViewportRay(glm::vec2 point) const {
    glm::mat4 back = glm::inverse(Projection() * View());
    // Depth runs from -1 at the near plane to 1 at the far one.
    glm::vec4 near = back * glm::vec4(point * 2.f - 1.f, -1, 1),
              far = back * glm::vec4(point * 2.f - 1.f, 1, 1);
    glm::vec3 origin = glm::vec3(near) / near.w;
    return {origin, glm::normalize(glm::vec3(far) / far.w - origin)};
}

glm::vec3 Camera::ViewportToWorld(const glm::vec3& point) const {
    Ray ray = ViewportRay(glm::vec2(point));
    glm::vec3 forward = Host().Forward();
    float start = glm::dot(ray.origin - Host().Position(), forward);
    // A slanted ray goes further than its depth: for depth 10, a start of 0.3 and a dot of 0.5 it
    // runs 9.7 / 0.5 = 19.4.
    return ray.At((point.z - start) / glm::dot(ray.direction, forward));
}

}  // namespace Engine
