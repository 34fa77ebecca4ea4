/*
 * Aims the camera at the board: it finds a place from which given points fill a part of the
 * screen, flies there, and lets the player drag and zoom. Each new pose goes through MoveTo, which
 * also fits the shadows to the distance. A running glide locks Pan and Zoom, and OnUpdate pulls
 * the view back once it looks too far from the middle. OnCreate has to come first, as it finds the
 * stage and adds the camera that the others use.
 */
#include "settlement/scene/BoardCamera.h"

#include "engine/core/Euler.h"
#include "engine/core/Node.h"
#include "engine/motion/Smooth.h"

namespace Orvex {

void BoardCamera::OnCreate() {
    _camera = Host().Add<Camera>();
    _camera->fieldOfView = 34;
    _camera->nearClip = 5;
    _camera->farClip = 3000;
    _stage = Host().GetInParents<Stage>();
    Environment& look = _stage->Look();
    look.fog = false;
    look.skyTop = Rgb(0x6FB3DC);
    look.skyHorizon = Rgb(0xDCEFF5);
}

BoardCamera::Pose BoardCamera::PoseAt(const glm::vec3& place, const glm::vec3& lookingAt) {
    const glm::vec3 ahead = lookingAt - place;
    const float turn = glm::degrees(std::atan2(ahead.x, ahead.z));
    const float pitch = glm::degrees(std::atan2(-ahead.y, glm::length(glm::vec2(ahead.x, ahead.z))));
    return {place, FromEuler({pitch, turn, 0})};
}
BoardCamera::Pose BoardCamera::Now() const { return {Host().LocalPosition(), Host().LocalRotation()}; }

// The pose is set before the shadows, since Target reads it back from the node.
void BoardCamera::MoveTo(const Pose& pose) {
    Host().SetLocalPosition(pose.place);
    Host().SetLocalRotation(pose.way);
    _stage->Look().shadowDistance = 1.7f * glm::distance(pose.place, Target());
}

void BoardCamera::Glide(const Pose& to, float seconds, Ease ease) {
    _glide.Kill();
    CompleteTweensOf(&Host());  // whatever shakes it
    if (seconds <= 0) return MoveTo(to);
    // Now() is read after the shake has been completed, so the flight starts from a settled pose.
    _glide = Animate(*this, seconds, [this, to, from = Now()](float t) {
                 MoveTo({glm::mix(from.place, to.place, t), glm::slerp(from.way, to.way, t)});
             }).SetEase(ease);
}

void BoardCamera::Frame(std::span<const glm::vec3> points, const View& view, float seconds, Ease ease) {
    if (points.empty()) return;
    const glm::quat way = FromEuler({view.pitch, yaw, 0});
    const float tall = std::tan(glm::radians(_camera->fieldOfView) / 2);
    const glm::vec2 slope(tall * _camera->Aspect(), tall);
    const glm::vec2 from = (view.low * 2.f - 1.f) * slope, to = (view.high * 2.f - 1.f) * slope;
    glm::vec2 least(1e9f), most(-1e9f);
    for (const glm::vec3& point : points) {
        const glm::vec3 p = glm::conjugate(way) * point;
        // In the camera's own axes each edge of the view is a line of slope from or to. Taking
        // slope times depth off every point leaves the tightest limit for each edge.
        least = glm::min(least, glm::vec2(p) - from * p.z);
        most = glm::max(most, glm::vec2(p) - to * p.z);
    }
    // Both axes have to fit, so the place farther back wins: limits 100 apart and slopes 1 apart
    // give z = -100.
    const glm::vec2 room = (least - most) / (to - from);
    const float z = std::min(room.x, room.y);
    const glm::vec3 place = way * glm::vec3((least + most + (from + to) * z) / 2.f, z);
    Glide({place, way}, seconds, ease);
}

std::optional<glm::vec3> BoardCamera::GroundAt(glm::vec2 screen) const {
    const Ray ray = _camera->ScreenRay(screen);
    const Node& board = *Host().Parent();
    const glm::vec3 eye = board.ToLocal(ray.origin);
    if (ray.direction.y >= -0.01f) return std::nullopt;
    return eye - ray.direction * (eye.y / ray.direction.y);
}
glm::vec3 BoardCamera::Target() const {
    const glm::vec3 ahead = Host().LocalRotation() * glm::vec3(0, 0, 1), at = Host().LocalPosition();
    // The cap at -0.1 keeps a level view from dividing by zero.
    return at - ahead * (at.y / std::min(ahead.y, -0.1f));
}

void BoardCamera::Pan(glm::vec2 from, glm::vec2 to) {
    const auto start = GroundAt(from), end = GroundAt(to);
    if (!start || !end || _isOut || _glide.Running()) return;
    MoveTo({Host().LocalPosition() + *start - *end, Host().LocalRotation()});
}

// Back to the board when the player has pulled it out of sight.
void BoardCamera::OnUpdate() {
    const glm::vec3 target = Target();
    _isOut = !_glide.Running() && glm::length(target) > panRadius;
    if (!_isOut) {
        _back = glm::vec3(0);
        return;
    }
    const glm::vec3 nearer = SmoothDamp(target, glm::vec3(0), _back, 1.1f, Loop().clock.delta);
    MoveTo({Host().LocalPosition() + nearer - target, Host().LocalRotation()});
}

void BoardCamera::Zoom(float factor) {
    constexpr float kNearest = 45;
    if (_glide.Running()) return;
    const glm::vec3 target = Target(), back = Host().LocalPosition() - target;
    const float far = glm::length(back);
    // A view already outside the limits does not jump: from 30 away, a factor of 0.5 stays at 30
    // and 2 gives 60.
    const float wanted = std::clamp(far * factor, std::min(kNearest, far), std::max(maxDistance, far));
    MoveTo({target + back * (wanted / far), Host().LocalRotation()});
}

}  // namespace Orvex
