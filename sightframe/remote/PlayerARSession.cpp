#include "sightframe/remote/PlayerARSession.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"
#include "sightframe/kit/helpers/ARCameraRenderingHelper.h"
#include "sightframe/remote/SessionMessages.h"

namespace Sightframe {

void PlayerARSession::OnCreate() {
    _link->OnInit.Add(*this, [this] {
        _link->Register<ARSessionInitMessage>(
            *this, [this](const auto& asked) { Begin(asked.StageIdentifier, asked.UseImageCompression); });
    });
}

void PlayerARSession::Begin(const Guid& stageIdentifier, bool useImageCompression) {
    Log::Info("Creating new AR session.");
    WillBeReplaced.Run();
    End();
    _session = Own<NativeARSession>(new NativeARSession(*_hub, Scope().Get<ArEngine>(), stageIdentifier));
    _ears = Own<Owner>(new Owner);
    _useImageCompression = useImageCompression;
    _hasSentModelParams = false;
    Obey();
    Report();
    if (Camera* main = Camera::Main(Scope())) main->Host().GetOrAdd<ARCameraRenderingHelper>();
    AnyDidInitialize.Run(*_session);
}

void PlayerARSession::End() {
    _ears = nullptr;
    if (!_session) return;
    AnyWillDeinitialize.Run(*_session);
    _session = nullptr;
}

void PlayerARSession::Obey() {
    _link->Register<ARSessionRunMessage>(*_ears, [this](const auto& asked) {
        if (!asked.serializedWorldConfiguration)
            throw std::invalid_argument("No valid configuration passed to PlayerARSession");
        _session->Run(*asked.serializedWorldConfiguration, asked.runOptions);
    });
    _link->Register<ARSessionPauseMessage>(*_ears, [this](const auto&) { _session->Pause(); });
    _link->Register<ARSessionAddAnchorMessage>(
        *_ears, [this](const auto& asked) { _session->AddAnchor(asked.Anchor); });
    _link->Register<ARSessionRemoveAnchorMessage>(
        *_ears, [this](const auto& asked) { _session->RemoveAnchor(asked.Anchor); });
    _link->Register<ARSessionSetWorldScaleMessage>(*_ears, [this](const auto& asked) {
        if (!std::isnormal(asked.WorldScale) || asked.WorldScale < 0)
            throw StreamError("The world can't be so large.");
        _session->WorldScale = asked.WorldScale;
    });
    _link->Register<ARSessionDestroyMessage>(*_ears, [this](const auto&) {
        Loop().AtEndOfFrame([self = Ref<PlayerARSession>(this)] {
            if (self) self->End();
        });
    });
}

template <class Message>
static Message Sorted(const Anchors& anchors) {
    Message message;
    message.Anchors = anchors.anchors;
    message.ImageAnchors = anchors.images;
    message.PlaneAnchors = anchors.planes;
    return message;
}

void PlayerARSession::Report() {
    RemoteConnection& link = *_link;
    NativeARSession& session = *_session;
    session.DidUpdateFrame.Add(*_ears, [this](auto&, const Frame& frame) { ReportFrame(*frame); });
    session.DidAddAnchors.Add(*_ears, [&link](auto&, const Anchors& anchors) {
        link.Send(Sorted<ARSessionDidAddAnchorsMessage>(anchors));
    });
    session.DidUpdateAnchors.Add(*_ears, [&link](auto&, const Anchors& anchors) {
        link.Send(Sorted<ARSessionDidUpdateAnchorsMessage>(anchors));
    });
    session.DidRemoveAnchors.Add(*_ears, [&link](auto&, const Anchors& anchors) {
        link.Send(Sorted<ARSessionDidRemoveAnchorsMessage>(anchors));
    });
    session.DidAddMaps.Add(*_ears,
                           [&link](auto&, const Maps& maps) { link.Send(ARSessionDidAddMapsMessage{maps}); });
    session.DidUpdateMaps.Add(
        *_ears, [&link](auto&, const Maps& maps) { link.Send(ARSessionDidUpdateMapsMessage{maps}); });
    session.CameraDidChangeTrackingState.Add(*_ears, [this](auto&, const ARCamera& camera) {
        _link->Send(ARSessionCameraDidChangeTrackingStateMessage{
            camera.Serialize(Viewport::Of(Scope().GetOrAdd<SceneRenderer>()))});
    });
    session.WasInterrupted.Add(*_ears, [&link] { link.Send(ARSessionWasInterruptedMessage()); });
    session.InterruptionEnded.Add(*_ears, [&link] { link.Send(ARSessionInterruptionEndedMessage()); });
    session.DidFailWithError.Add(
        *_ears, [&link](auto&, ARError error) { link.Send(ARSessionDidFailWithError{error}); });
}

// Pictures go as often as the link can carry them, the rest with each frame.
void PlayerARSession::ReportFrame(const ARFrame& frame) {
    constexpr int kCompression = 70;
    _frames.TargetFramerate = _link->TargetFramerate();
    ARFrame::Serialized copy =
        _frames.Serialize(frame, Loop().clock.realTime, Viewport::Of(Scope().GetOrAdd<SceneRenderer>()),
                          _useImageCompression, kCompression);
    if (_hasSentModelParams || !frame.DisparityBuffer())
        return _link->Send(ARSessionDidUpdateFrameMessage{std::move(copy)});
    _hasSentModelParams = true;
    _link->Send(
        ARSessionDidUpdateFrameWithModelParamsMessage{std::move(copy), _session->MonoDepthModelParams()});
}

}  // namespace Sightframe
