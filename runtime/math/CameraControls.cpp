/*
 * Pans a camera by touch. Each update compares the first touch with that of the update before,
 * finds the ground under both, and moves the camera by the difference.
 */
#include "runtime/math/CameraControls.h"

#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/math/MathExt.h"

namespace Orvex {

void CameraControls::OnStart() {
    if (auto* device = Scope().Find<Device>()) device->location.Start();
}

std::optional<glm::vec2> CameraControls::TapPosition() const {
    const auto& touches = Ui::In(Scope()).input->Touches();
    return touches.empty() ? std::nullopt : std::optional(touches.front().position);
}

void CameraControls::OnUpdate() {
    // Stores the touch even when there is none, so a finger set down anew has no last position and
    // cannot make the camera jump.
    const auto now = TapPosition(), last = std::exchange(_lastTapPosition, now);
    if (now && last) PanCamera(*last, *now);
}

void CameraControls::PanCamera(glm::vec2 from, glm::vec2 to) {
    const auto* camera = Host().Get<Camera>();
    if (!camera) return;
    const auto* device = Scope().Find<Device>();
    const float most = MaxPanDistInches * (device ? device->dotsPerInch : 150);
    // Shortens a long drag and keeps its direction. At 150 dots per inch 0.25 inches are 37.5
    // pixels, so a drag of 75 is halved.
    if (const float way = glm::distance(from, to); way > most) to = from + (to - from) * (most / way);
    const auto ground = [&](glm::vec2 point) -> std::optional<glm::vec3> {
        const Ray ray = camera->ScreenRay(point);
        const auto hit =
            MathExt::LinePlaneIntersection({ray.origin, ray.direction}, {MathExt::kUp, glm::vec3(0)});
        // A line also meets the plane behind the camera; such a hit is dropped.
        return hit && glm::dot(*hit - ray.origin, ray.direction) > 0 ? hit : std::nullopt;
    };
    const auto before = ground(from), after = ground(to);
    if (!before || !after) return;
    // Both points lie on the ground plane, so the camera keeps its height.
    Host().SetPosition(Host().Position() + *before - *after);
    CameraPan.Run();
}

}  // namespace Orvex
