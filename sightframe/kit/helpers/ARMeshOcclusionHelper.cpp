/*
 * Turns a session's disparity into a texture and hands it to an occlusion object made for the
 * camera on the host node. The hub's frame event drives Follow, which keeps the last keyframe,
 * refreshes the texture and, while no occlusion exists, has Initialize make it and swap the
 * camera's clip planes. Stop undoes the swap, and the next frame with depth starts afresh.
 */
#include "sightframe/kit/helpers/ARMeshOcclusionHelper.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "sightframe/kit/depth/MonoDepthUtils.h"
#include "sightframe/kit/helpers/ARCameraRenderingHelper.h"

namespace Sightframe {

void ARMeshOcclusionHelper::OnStart() {
    _camera = Host().Get<Camera>();
    _hub->DidUpdateFrame.Add(*this,
                             [this](IARSession& session, const Frame& frame) { Follow(session, *frame); });
    _hub->WillDeinitialize.Add(*this, [this] { Stop(); });
}

void ARMeshOcclusionHelper::Stop() {
    // The saved clip planes mean something only once Initialize has run; without this check,
    // stopping before the first depth would set both to 0.
    if (_occlusion && _camera) {
        _camera->nearClip = _nearClip;
        _camera->farClip = _farClip;
    }
    _occlusion = nullptr;
    _lastDisparityKeyframe = nullptr;
}

void ARMeshOcclusionHelper::SetOcclusionEnabled(bool enabled) {
    if (!_occlusion)
        return Log::Info(Format("Tried to set occlusions to {0}, but occlusion object was null.", enabled));
    _occlusion->OcclusionEnabled = enabled;
    Log::Info(Format("Mesh occlusion enabled: {0}", enabled));
}

void ARMeshOcclusionHelper::Follow(IARSession& session, const ARFrame& frame) {
    const auto depth = frame.DisparityBuffer();
    if (!depth || !_camera) return;
    // The first buffer is taken even if it is no keyframe, so that the dereference below has
    // something to work on.
    if (!_lastDisparityKeyframe || depth->IsKeyframe) _lastDisparityKeyframe = depth;
    // Switched off, it skips the texture work but has already noted the keyframe, so switching on
    // resumes with a recent one.
    if (_occlusion && !_occlusion->OcclusionEnabled) return;

    _disparityTexture.Update(_synchronization.GetAsSynchronizedFloatArray(*_lastDisparityKeyframe, frame),
                             depth->Size());
    if (!_occlusion) Initialize(session, frame);
}

void ARMeshOcclusionHelper::Initialize(IARSession& session, const ARFrame& frame) {
    float zoom = 1;
    if (zoomMeshToFillScreen)
        zoom = MonoDepthUtils::GetZoomScaleFactorMatchMonoDepth(session.MonoDepthModelParams(),
                                                                frame.Camera(), *_camera);
    if (auto* picture = Host().Get<ARCameraRenderingHelper>(); picture && zoomCameraToMatchMesh)
        picture->zoom = zoom;
    // The camera's own values are saved as the new ones go in; a second run without Stop would
    // save these instead.
    _nearClip = std::exchange(_camera->nearClip, DisparityBuffer::ExtentNear * frame.WorldScale());
    _farClip = std::exchange(_camera->farClip, DisparityBuffer::ExtentFar * frame.WorldScale());
    _occlusion =
        Own<ARMeshOcclusion>(new ARMeshOcclusion(*_camera, _disparityTexture, frame.WorldScale(), zoom));
    _occlusion->OcclusionEnabled = occlusionEnabledOnStart;
}

}  // namespace Sightframe
