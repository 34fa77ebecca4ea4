/*
 * Runs an AR session whose camera and tracking are at the other end of a remote link. Calls such
 * as Run and AddAnchor go out as messages, and what comes back reaches handlers registered in the
 * constructor, which pass it on as the session's own events. Frames take one more step, through
 * Take, which holds back those that don't fit.
 */
#include "standins/ar/DeskARSession.h"

#include "sightframe/remote/SessionMessages.h"

namespace Orvex::StandIns {

using namespace Sightframe;

DeskARSession::DeskARSession(Container& scope, const Guid& stage)
    : IARSession(scope.Get<ARSession>(), stage), _link(scope.Get<RemoteConnection>()) {
    _link.Send(ARSessionInitMessage{stage, true});
    _link.Register<ARSessionDidUpdateFrameMessage>(*this, [this](const auto& told) { Take(told.Frame); });
    _link.Register<ARSessionDidUpdateFrameWithModelParamsMessage>(*this, [this](const auto& told) {
        // Set before Take, so that whoever hears of the frame and asks MonoDepthModelParams gets
        // the numbers that came with it. They are kept even when Take drops the frame.
        _modelParams = told.ModelParams;
        Take(told.Frame);
    });
    HearAnchors<ARSessionDidAddAnchorsMessage>(&SessionEvents::DidAddAnchors);
    HearAnchors<ARSessionDidUpdateAnchorsMessage>(&SessionEvents::DidUpdateAnchors);
    HearAnchors<ARSessionDidRemoveAnchorsMessage>(&SessionEvents::DidRemoveAnchors);
    _link.Register<ARSessionDidAddMapsMessage>(
        *this, [this](const auto& told) { Tell(&SessionEvents::DidAddMaps, told.Maps); });
    _link.Register<ARSessionDidUpdateMapsMessage>(
        *this, [this](const auto& told) { Tell(&SessionEvents::DidUpdateMaps, told.Maps); });
    _link.Register<ARSessionCameraDidChangeTrackingStateMessage>(*this, [this](const auto& told) {
        Tell(&SessionEvents::CameraDidChangeTrackingState, ARCamera(told.Camera));
    });
    _link.Register<ARSessionWasInterruptedMessage>(
        *this, [this](const auto&) { Tell(&SessionEvents::WasInterrupted); });
    _link.Register<ARSessionInterruptionEndedMessage>(
        *this, [this](const auto&) { Tell(&SessionEvents::InterruptionEnded); });
    _link.Register<ARSessionDidFailWithError>(*this, [this](const auto& told) { HasFailed(told.Error); });
    // Told last, when each handler is in place, so that an answer to whatever a listener does now
    // finds somebody to hear it.
    Tell(&SessionEvents::DidInitialize);
}

DeskARSession::~DeskARSession() {
    Leave();
    _link.Send(ARSessionDestroyMessage());
    EndOwned();
}

template <class Message>
void DeskARSession::HearAnchors(HandlerList<IARSession&, const Anchors&> SessionEvents::*event) {
    // The pointer to a member picks the event, so one body serves added, updated and removed
    // anchors.
    _link.Register<Message>(*this, [this, event](const Message& told) {
        Tell(event, Anchors{told.Anchors, told.PlaneAnchors, told.ImageAnchors});
    });
}

// Most frames come without a picture. Once there are any it
// goes by those that have one, so that what it shows fits.
void DeskARSession::Take(const ARFrame::Serialized& frame) {
    // Once true it stays true. Of four frames without, with, without and with a picture, the
    // first, second and fourth are told.
    _hasPictures |= frame.serializedImageBuffer.has_value();
    if (_hasPictures && !frame.serializedImageBuffer) return;
    _frame = std::make_shared<SerializedARFrame>(frame);
    Tell(&SessionEvents::DidUpdateFrame, _frame);
}

void DeskARSession::Run(const ARWorldTrackingConfiguration& configuration, RunOptions options) {
    _configuration = configuration;
    _link.Send(ARSessionRunMessage{options, configuration});
    HasRun(configuration);
}
void DeskARSession::Pause() {
    _link.Send(ARSessionPauseMessage());
    HasPaused();
}
// Nothing is told here. Listeners hear of the anchor when a message about it comes from the other
// end.
void DeskARSession::AddAnchor(const ARAnchor& anchor) { _link.Send(ARSessionAddAnchorMessage{anchor}); }
void DeskARSession::RemoveAnchor(const ARAnchor& anchor) { _link.Send(ARSessionRemoveAnchorMessage{anchor}); }
void DeskARSession::SetWorldScale(float scale) {
    WorldScale = scale;
    _link.Send(ARSessionSetWorldScaleMessage{scale});
}

}  // namespace Orvex::StandIns
