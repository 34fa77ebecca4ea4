/*
 * Keeps an icon over a point of the world by projecting it through the main camera on each late
 * update.
 */
#include "settlement/construction/PlaceMarker.h"

#include "engine/render/Camera.h"

namespace Orvex {

void PlaceMarker::OnJoin() {
    Picture::OnJoin();
    Transform().SetSize({88, 88});
    Transform().SetPadding(glm::vec4(16));
    Transform().SetAnchor({0.5f, 0.5f});
    Transform().SetPivot({0.5f, 0});
}

void PlaceMarker::OnLateUpdate() {
    const Camera* camera = Camera::Main(Scope());
    const RectTransform* parent = Transform().Parent();
    if (!camera || !parent) return;
    if (target) place = target->Position() + glm::vec3(0, height, 0);
    const glm::vec2 at = parent->ToLocal(glm::vec2(camera->WorldToScreen(place)));
    // The anchor is the parent's middle, so the local point is measured from there.
    Transform().SetAnchoredPosition(at - parent->Area().Center() + screenOffset);
}

void PlaceMarker::Destroy(bool immediate) {
    if (immediate) return Host().Destroy();
    // The host goes only once the fade is over.
    Fade(*this, 0, 0.25f).OnComplete([this] { Host().Destroy(); });
}

}  // namespace Orvex
