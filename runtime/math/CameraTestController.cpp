/*
 * Works out a camera pose around a target and, when asked, blends from the present pose to it.
 */
#include "runtime/math/CameraTestController.h"

#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "runtime/math/MathExt.h"

namespace Orvex {

using namespace MathExt;

CameraTestController::Pose CameraTestController::Find() {
    Node& node = Host();
    const Pose before{node.Position(), node.Rotation()};
    const glm::vec3 center = target->Position();
    const glm::vec3 away = FromEuler({pitch, orbit, 0}) * kForward;
    Pose pose{center + away * distance, LookRotation(-away)};
    // ViewportToWorld depends on where the camera stands, so the node takes the new pose for a
    // moment and gets its old one back below.
    node.SetPosition(pose.position);
    node.SetRotation(pose.rotation);
    if (const auto* camera = node.Get<Camera>()) {
        const glm::vec3 aim = Normalized(pose.position - camera->ViewportToWorld({viewportPosition, 1}));
        // Mirrors the ray through the viewport point about the line of sight: for a point 10
        // degrees to the right the camera turns 10 degrees left. In the middle aim equals away,
        // and the result is -away again.
        pose.rotation = LookRotation(aim + 2 * glm::dot(away, aim) * -away);
    }
    node.SetPosition(before.position);
    node.SetRotation(before.rotation);
    return pose;
}

void CameraTestController::OnUpdate() {
    // Without a target animate stays set, so the request waits for one.
    if (!target || !std::exchange(animate, false)) return;
    const Pose from{Host().Position(), Host().Rotation()}, to = Find();
    Animate(*this, 1, [this, from, to](float t) {
        Host().SetPosition(glm::mix(from.position, to.position, t));
        Host().SetRotation(glm::slerp(from.rotation, to.rotation, t));
    });
}

}  // namespace Orvex
