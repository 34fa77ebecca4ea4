/*
 * Makes its node the main camera, which draws a single layer, and fits its clip planes to the
 * session's scale whenever one runs.
 */
#include "sightframe/kit/ARCameraView.h"

#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "sightframe/kit/helpers/ARCameraRenderingHelper.h"

namespace Sightframe {

void ARCameraView::OnCreate() {
    Host().tag = "MainCamera";
    _lens = Host().Add<Camera>();
    _lens->cullingMask = 1u << _layer;
    _hub->DidRun.Add(*this, [this](IARSession& session) {
        constexpr float kNear = 0.05f, kFar = 100;  // metres
        // At a world scale of 2 the planes lie at 0.1 and 200 scene units.
        _lens->nearClip = kNear * session.WorldScale;
        _lens->farClip = kFar * session.WorldScale;
    });
    Host().Add<ARCameraRenderingHelper>();
}

}  // namespace Sightframe
