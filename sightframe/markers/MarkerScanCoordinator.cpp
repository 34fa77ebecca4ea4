#include "sightframe/markers/MarkerScanCoordinator.h"

#include "engine/core/Log.h"
#include "sightframe/kit/NARConversions.h"
#include "sightframe/networking/NativeMultipeerNetworking.h"
#include "sightframe/serialization/NetStream.h"

namespace Sightframe {

NativeMarkerSyncer::NativeMarkerSyncer(IMultipeerNetworking& networking)
    : _native(dynamic_cast<NativeMultipeerNetworking*>(&networking)) {}

bool NativeMarkerSyncer::IsValid() const {
    if (!_native) Log::Warning("Tried to access invalid NativeMarkerSyncer");
    return bool(_native);
}
void NativeMarkerSyncer::SendMarkerInformation(const std::vector<glm::vec3>& markerPointLocations) {
    if (!IsValid()) return;
    NetWriter out;
    for (const glm::vec3& point : markerPointLocations) out.Put(point);
    _native->Call({.kind = PeerCall::Marker, .data = std::move(out.bytes)});
}
void NativeMarkerSyncer::ScanMarkerOnDevice(const ARCamera& camera,
                                            const std::vector<glm::vec2>& scannedPointLocations,
                                            double timestamp) {
    if (!IsValid()) return;
    const glm::mat4 pose = OutOfScene(camera.Transform(), camera.WorldScale());
    NetWriter out;
    for (int column = 0; column < 4; ++column) out.Put(pose[column]);
    for (const glm::vec2& point : scannedPointLocations) out.Put(point.x), out.Put(point.y);
    _native->Call(
        {.kind = PeerCall::Sighting, .data = std::move(out.bytes), .time = static_cast<int64_t>(timestamp)});
}

MarkerScanCoordinator::MarkerScanCoordinator(Container& scope, IARNetworking& arNetworking)
    : _scope(scope), _arNetworking(arNetworking), _syncer(arNetworking.Networking()) {}

void MarkerScanCoordinator::ScanForMarker(MarkerScanOption options,
                                          std::function<void(const MarkerMetadata&)> gotResult,
                                          std::shared_ptr<IMarkerScanner> scanner,
                                          std::shared_ptr<const IMetadataSerializer> deserializer) {
    _options = options;
    _gotResult = std::move(gotResult);
    _scanner =
        scanner ? std::move(scanner) : std::make_shared<ARFrameMarkerScanner>(_scope.Loop(), _arNetworking);
    _deserializer = deserializer ? std::move(deserializer) : std::make_shared<BasicMetadataSerializer>();
    IMultipeerNetworking& networking = _arNetworking.Networking();
    if (!Includes(options, MarkerScanOption::ScanToJoin) &&
        !Includes(options, MarkerScanOption::ScanToSync)) {
        Log::Error("No valid options were given for marker scanning.");
        return Finish();
    }
    if (!Includes(options, MarkerScanOption::ScanToJoin) && !networking.Connected()) {
        Log::Error("Cannot scan for syncable markers without first being connected to a networking session.");
        return Finish();
    }
    networking.ConnectionDidFailWithError.Add(*this, &MarkerScanCoordinator::Finish);
    _arNetworking.DidReceiveStateFromPeer.Add(*this, [this](auto&, PeerState state, const Peer& peer) {
        const bool isFound = state == PeerState::Stabilizing || state == PeerState::Stable;
        if (isFound && peer == _arNetworking.Networking().Self()) Finish();
    });
    _scanner->GotResult.Add(*this, &MarkerScanCoordinator::GotScanResult);
    _scanner->Scan();
}

void MarkerScanCoordinator::GotScanResult(const BarcodeParserResult& result) {
    MarkerMetadata read;
    try {
        read = _deserializer->Deserialize(result.Data);
    } catch (const std::exception&) {
        return Log::Info("There is a code here that says nothing of a session.");
    }
    if (!_metadata)
        _metadata = std::move(read);
    else if (read.SessionIdentifier != _metadata->SessionIdentifier)
        return;

    const bool joins =
        Includes(_options, MarkerScanOption::ScanToJoin) && !_arNetworking.Networking().Connected();
    if (joins) {
        _scanner->Stop();
        _arNetworking.Networking().Join(ToBytes(_metadata->SessionIdentifier));
        if (Includes(_options, MarkerScanOption::ScanToSync)) {
            _arNetworking.Networking().DidConnect.Add(*this, [this] { _scanner->Scan(); });
            return;
        }
    } else if (_metadata->Source == MarkerMetadata::MarkerSource::Stationary) {
        return Log::Error("Stationary markers are not supported in Sightframe 2.3");
    } else if (result.Camera) {
        _syncer.ScanMarkerOnDevice(*result.Camera, result.DetectedPoints, result.Timestamp);
    }
    const Ref<MarkerScanCoordinator> self = *this;
    if (_gotResult) _gotResult(*_metadata);
    if (self && joins) Finish();
}

void MarkerScanCoordinator::Finish() {
    if (std::exchange(_hasFinished, true)) return;
    if (_scanner->Status() == MarkerScannerStatus::Running) _scanner->Stop();
    Finished.Run();
}

}  // namespace Sightframe
