/*
 * Tests where the first touch meets a surface, puts a new object at the first result and logs what
 * was hit. The objects are kept in a list so that they can be destroyed along with the component.
 */
#include "sightframe/kit/helpers/ARHitTester.h"

#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "sightframe/kit/MatrixUtils.h"

namespace Sightframe {

void ARHitTester::OnStart() {
    UiInput& input = *Ui::In(Scope()).input;
    input.TouchesBegan.Add(*this, [this, &input] { Touch(input.Touches().front().position); });
}
void ARHitTester::OnDestroy() {
    for (const Ref<Node>& placed : _placedObjects)
        if (placed) placed->Destroy();
}

void ARHitTester::Touch(glm::vec2 screenPoint) {
    const IARSession* session = _hub->Current();
    // Touches before the session has a frame, or without a camera, are passed over.
    if (!session || !session->CurrentFrame() || !Camera) return;
    const auto results = session->CurrentFrame()->HitTest(Viewport::Of(*Camera), screenPoint, HitTestType);
    Log::Info(Format("Hit test results: {0}", results.size()));
    if (results.empty()) return;

    // Raised by half its height so that it stands on the surface: by 0.5 at the default height of
    // 1.
    const glm::vec3 at =
        MatrixUtils::ToPosition(results[0].worldTransform) + glm::vec3(0, PlacementHeight / 2, 0);
    Log::Info(Format("Spawning cube at: ({0:F4}, {1:F4}, {2:F4})", at.x, at.y, at.z));
    Node& placed = Instantiate(PlacementObjectTemplate, Host());
    placed.SetPosition(at);
    _placedObjects.emplace_back(placed);

    const ARHitTestResult& result = results[0];
    // The object is in place by now; the rest only goes to the log.
    if (!result.Anchor()) return Log::Info("No anchor associated!");
    // Indexed by the anchor's type, so the order must follow the values of that enum.
    static constexpr const char* kTypes[] = {"Base", "Plane", "Image"};
    Log::Info(Format("Anchor type: {0}", kTypes[result.Anchor()->type]));
    if (result.plane) {
        const glm::vec3& extent = result.plane->extent;
        Log::Info(Format("PlaneAnchor extents: ({0}, {1}, {2})", extent.x, extent.y, extent.z));
    }
    if (result.image) Log::Info("Image anchor name: " + result.image->referenceImage.name);
}

}  // namespace Sightframe
