/*
 * Keeps a node for each reported plane, made from the template under the host, and moves it as the
 * anchor changes. The hub's add, update and remove events share a lookup by anchor identifier, and
 * Refresh places the node for new and updated planes alike.
 */
#include "sightframe/kit/helpers/ARPlaneRenderer.h"

#include "engine/paint/TextRenderer.h"
#include "engine/text/Format.h"
#include "sightframe/kit/MatrixUtils.h"

namespace Sightframe {

void ARPlaneRenderer::OnCreate() {
    _hub->DidAddAnchors.Add(*this, [this](IARSession&, const Anchors& anchors) {
        for (const ARPlaneAnchor& plane : anchors.planes) {
            // An anchor reported twice keeps its first node; a second Instantiate would leave one
            // that nothing here could remove.
            if (_planeLookup.contains(plane.identifier)) continue;
            _planeLookup.emplace(plane.identifier, Instantiate(PlaneTemplate, Host()));
            Refresh(plane);
        }
    });
    _hub->DidUpdateAnchors.Add(*this, [this](IARSession&, const Anchors& anchors) {
        for (const ARPlaneAnchor& plane : anchors.planes) Refresh(plane);
    });
    _hub->DidRemoveAnchors.Add(*this, [this](IARSession&, const Anchors& anchors) {
        // The entry is dropped even if its node has gone already, in which case there is nothing
        // to destroy.
        for (const ARPlaneAnchor& plane : anchors.planes)
            if (const auto gone = _planeLookup.extract(plane.identifier); gone && gone.mapped())
                gone.mapped()->Destroy();
    });
}

static std::string Text(const glm::vec3& vector) {
    return Format("({0:F2}, {1:F2}, {2:F2})", vector.x, vector.y, vector.z);
}

void ARPlaneRenderer::Refresh(const ARPlaneAnchor& plane) {
    const auto known = _planeLookup.find(plane.identifier);
    if (known == _planeLookup.end() || !known->second) return;
    Node& shown = *known->second;
    const glm::vec3 at = MatrixUtils::ToPosition(plane.transform);
    shown.SetPosition(at);
    shown.SetRotation(MatrixUtils::ToRotation(plane.transform));
    shown.SetLocalScale(plane.extent);
    if (!DebugVisualization) return;
    if (auto* text = shown.GetInChildren<TextRenderer>())
        text->SetText("Pos: " + Text(at) + "\nExt: " + Text(plane.extent));
}

}  // namespace Sightframe
