/*
 * Runs one AR session on the phone's engine and tells what comes back. All callbacks but one just
 * post to the main thread's queue, where the Take methods bring the records into the scene and
 * Tell them on. A frame's keyframe depth passes through TakeDepth before the frame is told. Run
 * has to come before such depth, because it sets the configuration that TakeDepth reads.
 */
#include "sightframe/kit/NativeARSession.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Log.h"
#include "sightframe/kit/NARConversions.h"
#include "sightframe/kit/depth/MonoDepthUtils.h"

namespace Sightframe {

Own<NativeARSession> NativeARSession::Create(Container& scope) {
    return Own<NativeARSession>(new NativeARSession(scope.Get<ARSession>(), scope.Get<ArEngine>()));
}

template <class... Payload>
std::function<void(Payload...)> NativeARSession::OnMainThread(void (NativeARSession::*take)(Payload...)) {
    // The weak pointer shows a waiting task whether the session is still there, as _self goes with
    // it. Locking it keeps only the pointer alive and not the session, so the session must end on
    // the thread that empties the queue.
    return [take, &queue = _queue, self = std::weak_ptr(_self)](Payload... payload) {
        queue.Post([take, self, ... payload = std::move(payload)]() mutable {
            if (const auto session = self.lock()) ((*session)->*take)(std::move(payload)...);
        });
    };
}

NativeARSession::NativeARSession(ARSession& hub, ArEngine& engine, const Guid& stageIdentifier)
    : IARSession(hub, stageIdentifier), _device(engine), _queue(hub.Loop().posted) {
    using Self = NativeARSession;
    using Events = SessionEvents;
    EngineEvents events;
    events.didUpdateFrame = OnMainThread(&Self::TakeFrame);
    events.didAddAnchors = OnMainThread(&Self::TakeAnchors<&Events::DidAddAnchors>);
    events.didUpdateAnchors = OnMainThread(&Self::TakeAnchors<&Events::DidUpdateAnchors>);
    events.didRemoveAnchors = OnMainThread(&Self::TakeAnchors<&Events::DidRemoveAnchors>);
    events.didAddMaps = OnMainThread(&Self::TakeMaps<&Events::DidAddMaps>);
    events.didUpdateMaps = OnMainThread(&Self::TakeMaps<&Events::DidUpdateMaps>);
    events.cameraDidChangeTrackingState = OnMainThread(&Self::TakeCamera);
    events.wasInterrupted = OnMainThread(&Self::TakeWord<&Events::WasInterrupted>);
    events.interruptionEnded = OnMainThread(&Self::TakeWord<&Events::InterruptionEnded>);
    events.didFailWithError = OnMainThread(&Self::TakeError);
    // The engine needs this answer at once, so it is given on the calling thread. It captures the
    // two askers and not the session.
    events.shouldAttemptRelocalization = [own = ShouldAttemptRelocalization,
                                          everybodys = hub.ShouldAttemptRelocalization] {
        // Asked ahead of the || so that both are asked every time, even when the other says yes.
        const bool answer = own->Ask();
        return everybodys->Ask() || answer;
    };
    // Events may come as soon as this opens, so they are all set before it.
    _engine = engine.Open(stageIdentifier, std::move(events));
    Tell(&SessionEvents::DidInitialize);
}

NativeARSession::~NativeARSession() {
    Leave();
    // Ended between the two calls, so that no more events come by the time EndOwned runs.
    _engine = nullptr;
    EndOwned();
}

void NativeARSession::Run(const ARWorldTrackingConfiguration& configuration, RunOptions options) {
    _configuration = configuration;
    // The generators are built from the model's parameters and the configuration's settings, so
    // all are forgotten here and made anew at a later keyframe.
    _modelParams = {};
    _pointCloudGenerator = nullptr;
    _walkablePlaneGenerator = nullptr;
    // Without the address neither the engine runs nor is HasRun reached.
    if (configuration.isDepthEstimationEnabled && _device.GetMonodepthUrl().empty())
        return Log::Error(
            "Cannot launch session with Depth Enabled without setting Mondepth URL in "
            "SightframeGlobalConfig!");
    _engine->Run(configuration, options);
    HasRun(configuration);
}

void NativeARSession::Pause() {
    _engine->Pause();
    HasPaused();
}

void NativeARSession::AddAnchor(const ARAnchor& anchor) {
    ARAnchor told = anchor;
    // Undone with the anchor's own scale, which may differ from the session's present one.
    told.transform = OutOfScene(anchor.transform, anchor.worldScale);
    _engine->AddAnchor(told);
}
void NativeARSession::RemoveAnchor(const ARAnchor& anchor) { _engine->RemoveAnchor(anchor.identifier); }

ModelParams NativeARSession::MonoDepthModelParams() {
    if (!_modelParams && _hub.UsingMonoDepth) {
        const auto params = _engine->GetMonoDepthModelParams();
        // A width or height of 0 counts as not known yet, so the engine is asked again next time.
        if (params && params->width && params->height) _modelParams = params;
    }
    return _modelParams.value_or(ModelParams());
}

void NativeARSession::TakeFrame(std::shared_ptr<EngineFrame> engine) {
    auto frame = std::make_shared<NativeARFrame>(std::move(engine), WorldScale);
    // Others may still hold the last frame, so its pictures are released here and don't wait for
    // them.
    if (_frame) _frame->ReleaseImageAndTextures();
    _frame = frame;
    const auto depth = _hub.UsingMonoDepth ? frame->DisparityBuffer() : nullptr;
    // Comes before the Tell, so that listeners find points and plane already in the frame.
    if (depth && depth->IsKeyframe) TakeDepth(*frame, *depth);
    Tell(&SessionEvents::DidUpdateFrame, frame);
}

void NativeARSession::TakeDepth(ARFrame& frame, const DisparityBuffer& depth) {
    // Called for what it leaves in _modelParams; what it returns isn't needed.
    MonoDepthModelParams();
    if (!_modelParams) return;
    // Worked out from the first such frame's camera and then kept until the next Run.
    if (_modelParams->focalLength == 0)
        _modelParams->focalLength = MonoDepthUtils::GetFocalLength(*_modelParams, frame.Camera());
    auto& wanted = *_configuration;
    if (wanted.DepthPointCloudEnabled) {
        if (!_pointCloudGenerator)
            _pointCloudGenerator =
                std::make_unique<MonoDepthPointCloudGenerator>(*_modelParams, wanted.DepthPointCloudSettings);
        const float scale = frame.WorldScale();
        // The scale stands on the right, so it works around the camera and leaves its position
        // alone: at scale 3, a point 2 ahead of the camera lands 6 ahead.
        const glm::mat4 camera = glm::scale(glm::inverse(depth.ViewMatrix), glm::vec3(scale));
        frame.MonoDepthFeaturePoints = {
            .points = _pointCloudGenerator->GeneratePointCloud(depth.GetAsFloatArray(), camera),
            .worldScale = scale};
    }
    // The plane is sought among this frame's points, so without them it is passed over.
    if (wanted.DepthWalkablePlaneEnabled && frame.MonoDepthFeaturePoints) {
        if (!_walkablePlaneGenerator)
            _walkablePlaneGenerator = std::make_unique<MonoDepthWalkablePlaneGenerator>(
                *_modelParams, wanted.DepthWalkablePlaneSettings);
        frame.MonoDepthWalkablePlane = _walkablePlaneGenerator->ProcessPointCloud(
            frame.MonoDepthFeaturePoints->points, depth.GetAsFloatArray());
    }
}

void NativeARSession::TakeCamera(std::shared_ptr<const EngineCamera> camera) {
    Tell(&SessionEvents::CameraDidChangeTrackingState, ARCamera(std::move(camera), WorldScale));
}
// The event is a template argument because OnMainThread takes methods that have nothing but the
// payload as parameters; one body thus serves several events.
template <auto event>
void NativeARSession::TakeAnchors(Anchors anchors) {
    Tell(event, IntoScene(std::move(anchors), WorldScale));
}
template <auto event>
void NativeARSession::TakeMaps(Maps maps) {
    Tell(event, IntoScene(std::move(maps), WorldScale));
}
template <auto event>
void NativeARSession::TakeWord() {
    Tell(event);
}

}  // namespace Sightframe
