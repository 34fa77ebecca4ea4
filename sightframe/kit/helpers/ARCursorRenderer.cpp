/*
 * Tests on each frame update what lies under the middle of the camera's viewport and moves one
 * cursor node there, which is made at the first hit.
 */
#include "sightframe/kit/helpers/ARCursorRenderer.h"

#include "engine/render/Camera.h"
#include "sightframe/kit/MatrixUtils.h"

namespace Sightframe {

void ARCursorRenderer::OnStart() {
    _hub->DidUpdateFrame.Add(*this, [this](IARSession&, const Frame& frame) { Place(*frame); });
}
void ARCursorRenderer::OnDestroy() {
    if (_spawnedCursorObject) _spawnedCursorObject->Destroy();
}

void ARCursorRenderer::Place(const ARFrame& frame) {
    if (!Camera) return;
    const Viewport viewport = Viewport::Of(*Camera);
    using enum ARHitTestResultType;
    const auto results = frame.HitTest(viewport, glm::vec2(viewport.size) * 0.5f,
                                       ExistingPlaneUsingExtent | EstimatedHorizontalPlane);
    // Without a hit the cursor stays where it was last.
    if (results.empty()) return;
    if (!_spawnedCursorObject) _spawnedCursorObject = Instantiate(CursorObject, Host());
    const glm::vec3 at = MatrixUtils::ToPosition(results[0].worldTransform);
    const glm::vec3 eye = MatrixUtils::ToPosition(frame.Camera().Transform());
    _spawnedCursorObject->SetPosition(at);
    // Looks at the player's position at the cursor's own height, so it turns about the vertical
    // and does not tip.
    _spawnedCursorObject->LookAt({eye.x, at.y, eye.z});
}

}  // namespace Sightframe
