/*
 * Gives an app at a desk an AR networking session whose real work happens on a connected phone.
 * The constructor asks the phone to open one, and the phone's messages about states and poses are
 * then passed on to the base class as if they had arisen here. The session ends either from the
 * phone's side or by the destructor.
 */
#include "sightframe/remote/EditorARNetworking.h"

#include "engine/core/Log.h"
#include "sightframe/markers/MarkerScanCoordinator.h"
#include "sightframe/remote/ARNetworkingMessages.h"

namespace Sightframe {

EditorARNetworking::EditorARNetworking(Container& scope, IARSession& session,
                                       EditorMultipeerNetworking& networking,
                                       const ServerConfiguration& configuration)
    : IARNetworking(scope, session, networking), _link(scope.Get<RemoteConnection>()) {
    // The handlers are registered before the init message goes out, so an early answer finds them
    // in place.
    _link.Register<ARNetworkingDidReceiveStateFromPeerMessage>(
        *this, [this](const auto& told) { TakeState(told.PeerState, {told.PeerIdentifier}); });
    _link.Register<ARNetworkingDidReceivePoseFromPeerMessage>(
        *this, [this](const auto& told) { TakePose(told.Pose, {told.PeerIdentifier}); });
    _link.Register<ARNetworkingWillDeInitializeMessage>(*this, [this](const auto&) {
        // Remembered so that the destructor doesn't ask the phone to destroy what it has already
        // ended.
        _phoneHasEnded = true;
        End();
    });
    _link.Send(ARNetworkingInitMessage{true, configuration, session.StageIdentifier});
    Begin();
}

// The AR networking refers to the plain networking, so that is made first. In the pair it also
// comes first, and as members are destroyed in reverse, it outlives its user.
std::pair<std::unique_ptr<EditorMultipeerNetworking>, std::unique_ptr<EditorARNetworking>>
EditorARNetworking::Open(Container& scope, IARSession& session, const ServerConfiguration& configuration) {
    auto networking =
        std::make_unique<EditorMultipeerNetworking>(scope, configuration, session.StageIdentifier);
    auto arNetworking = std::make_unique<EditorARNetworking>(scope, session, *networking, configuration);
    return {std::move(networking), std::move(arNetworking)};
}

EditorARNetworking::~EditorARNetworking() {
    // The coordinator was given a reference to this object, so it goes before anything here is
    // taken down.
    _scanCoordinator = nullptr;
    if (!_phoneHasEnded) _link.Send(ARNetworkingDestroyMessage());
    End();
    EndOwned();
}

void EditorARNetworking::InitializeForMarkerScanning(const std::vector<glm::vec3>& markerPointLocations) {
    // A second call just warns and leaves the running coordinator as it is.
    if (_scanCoordinator)
        return Log::Warning(
            "Either a marker mapper or scanner session was already started with this  AR networking "
            "session.");
    _scanCoordinator = std::make_unique<MarkerScanCoordinator>(_scope, *this);
    _scanCoordinator->InitializeForMarkerScanning(markerPointLocations);
}
void EditorARNetworking::ScanForMarker(MarkerScanOption, std::function<void(const MarkerMetadata&)>,
                                       std::shared_ptr<IMarkerScanner>,
                                       std::shared_ptr<const IMetadataSerializer>) {
    throw std::logic_error("An app at a desk can't scan markers.");
}

}  // namespace Sightframe
