/*
 * Draws the finger's way, the reach, the target and the arc of throws into the scene. Events of
 * the swipes, targets and throws show what has just happened, while each update redraws the reach
 * and a swipe that is still going on. The swipe's line is white while the finger is down, then
 * green if it was valid and red if not.
 */
#include "dice/ThrowDrawings.h"

#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "engine/text/Format.h"

namespace Orvex {

constexpr Color kGood{0, 1, 0, 1}, kBad{1, 0, 0, 1};

static std::string Text(const glm::vec3& at) { return Format("({0}, {1}, {2})", at.x, at.y, at.z); }
static std::string Text(glm::vec2 at) { return Format("({0}, {1})", at.x, at.y); }

void ThrowDrawings::OnCreate() {
    // Only looked up, not added: the controller has to be on the node already.
    _throws = Host().Get<ThrowController>();
    _throws->tells = true;
    // Under the root, so the drawings don't move with the thrower. For the same reason they don't
    // go with its node, and OnDestroy removes them.
    _drawings = Host().Root().AddChild("Throws");
    _swipe = AddLine(kGood, 0.02f);
    _strength = AddLine(kWhite, 0.01f);
    _range = AddLine(kWhite, 0.15f);
    _arc = AddLine(kGood, 0.15f);
    _target = _drawings->AddChild("Target");
    _target->Add<MeshRenderer>().mesh = std::make_shared<Mesh>(Shapes::Sphere(0.4f).Paint(kBad));
    _target->SetActive(false);
    _throws->Swipes().OnSwipeCompleted.Add(*this, [this](const SwipeData& swipe) { OnSwipe(swipe); });
    _throws->Targets().OnTargetSet.Add(*this, [this](const TargetData& target) {
        _target->SetActive(true);
        _target->SetPosition(target.Position);
    });
    _throws->OnThrowStarted.Add(*this, [this](const ThrowData& data) { ShowArc(data); });
}
void ThrowDrawings::OnDestroy() {
    if (_drawings) _drawings->Destroy();
}

LineRenderer& ThrowDrawings::AddLine(const Color& color, float width) {
    auto& line = _drawings->Create<LineRenderer>();
    line.startColor = line.endColor = color;
    line.startWidth = line.endWidth = width;
    return line;
}

// Just in front of the camera.
glm::vec3 ThrowDrawings::OnGlass(glm::vec2 screen) const {
    // The third coordinate is the depth, one unit beyond the near plane, where the line isn't
    // clipped away.
    const Camera* camera = Camera::Main(Scope());
    return camera ? camera->ScreenToWorld({screen, camera->nearClip + 1}) : glm::vec3(0);
}

// The trail is already empty when this runs, so the strength line starts from the point that the
// last update stored.
void ThrowDrawings::OnSwipe(const SwipeData& swipe) {
    Log::Info(Format("Swipe magnitude relative to screen size: {0}", swipe.RelativeMagnitude));
    Log::Info(Format("Swipe start: {0}, swipe end: {1}. Angle: {2}", Text(swipe.StartPoint),
                     Text(swipe.EndPoint), swipe.Angle));
    _swipe->startColor = _swipe->endColor = swipe.IsValid ? kGood : kBad;
    _swipe->SetPoints(std::array{OnGlass(swipe.StartPoint), OnGlass(swipe.EndPoint)});
    _strength->SetPoints(std::array{OnGlass(_strengthFrom), OnGlass(swipe.EndPoint)});
}

// Samples the flight at 31 equal steps of time, from the hand to the target. At 21.9 upwards and
// gravity -60, 0.365 seconds give 8 - 4 = 4 above the start, which is the apex.
void ThrowDrawings::ShowArc(const ThrowData& data) {
    constexpr int kPieces = 30;
    Log::Info(Format("Throwing {0} Target: {1}", data.Projectile->Host().Name(), Text(data.Target.Position)));
    Log::Info("Throw Velocity: " + Text(data.InitialVelocity));
    std::array<glm::vec3, kPieces + 1> points;
    for (int i = 0; i <= kPieces; ++i) {
        const float time = data.TimeToTarget * float(i) / kPieces;
        // The gravity comes from the controller and not from the physics world, which gets it only
        // after this event.
        points[size_t(i)] = data.OriginPos + data.InitialVelocity * time +
                            glm::vec3(0, _throws->Gravity() * time * time / 2, 0);
    }
    _arc->SetPoints(points);
}

void ThrowDrawings::OnUpdate() {
    const ThrowTargetSetter& targets = _throws->Targets();
    const Node& origin = _throws->ThrowOrigin();
    // A corner of the reach: forward, turned by the largest angle to one side or the other.
    const auto at = [&](float side, float distance) {
        return origin.Position() + FromEuler({0, side * targets.maxAngle, 0}) * origin.Forward() * distance;
    };
    const float near = targets.MinDistance(), far = targets.MaxDistance();
    // Drawn from one far corner over both near ones to the other, which leaves the far side open.
    _range->SetPoints(std::array{at(-1, far), at(-1, near), at(1, near), at(1, far)});

    const SwipeManager& swipes = _throws->Swipes();
    if (swipes.IsSwiping()) {
        const glm::vec2 directionFrom = swipes.Before(swipes.AngleTrackingDelay());
        // Stored for OnSwipe, which can no longer ask for it.
        _strengthFrom = swipes.Before(swipes.MagnitudeTrackingDelay());
        _swipe->startColor = _swipe->endColor = kWhite;
        _swipe->SetPoints(std::array{OnGlass(directionFrom), OnGlass(swipes.Pointer())});
        _strength->SetPoints(std::array{OnGlass(_strengthFrom), OnGlass(swipes.Pointer())});
    } else if (_isDown && pointerSetsTarget) {
        AimAtPointer();
    }
    // Set last, so in the first update after the finger has gone it still holds true, and
    // AimAtPointer runs once for each release.
    _isDown = swipes.IsSwiping();
}

// Goes around the checks of angle and length, so even a tap can throw. If nothing is hit within 50
// units, no target is set.
void ThrowDrawings::AimAtPointer() {
    constexpr float kFar = 50;
    const Camera* camera = Camera::Main(Scope());
    if (!camera) return;
    const Ray ray = camera->ScreenRay(_throws->Swipes().Pointer());
    if (const auto hit = _physics->Raycast(ray.origin, ray.direction, kFar))
        _throws->Targets().SetTarget({.Position = hit->point});
}

}  // namespace Orvex
