#pragma once

#include "sightframe/networking/ARNetworking.h"
#include "sightframe/networking/NativeMultipeerNetworking.h"

namespace Sightframe {

// Handed to the service as it is.
enum class NativeARNetworkingMode_Experimental : uint16_t { Default, Experimental_1, Experimental_2 };

// On a device that is in the place itself.
class NativeARNetworking : public IARNetworking {
public:
    using Mode = NativeARNetworkingMode_Experimental;
    // Over a session that is there already.
    NativeARNetworking(Container& scope, IARSession& session, NativeMultipeerNetworking& networking,
                       Mode mode = Mode::Default);
    // Opens one, which others can go on with when this has ended. Raises a failure while the engine doesn't
    // know where its words come from.
    static std::pair<std::unique_ptr<NativeMultipeerNetworking>, std::unique_ptr<NativeARNetworking>> Open(
        Container& scope, IARSession& session,
        const ServerConfiguration& configuration = ServerConfiguration::ARBE(), Mode mode = Mode::Default);
    ~NativeARNetworking() override;

    void EnablePoseBroadcasting() override { _broadcastsPoses = true; }
    void DisablePoseBroadcasting() override { _broadcastsPoses = false; }
    void SetTargetPoseLatency(int64_t milliseconds) override { _targetPoseLatency = milliseconds; }
    void InitializeForMarkerScanning(const std::vector<glm::vec3>& markerPointLocations) override;
    void ScanForMarker(MarkerScanOption options, std::function<void(const MarkerMetadata&)> gotResult,
                       std::shared_ptr<IMarkerScanner> scanner,
                       std::shared_ptr<const IMetadataSerializer> deserializer) override;

private:
    void Hear(const PeerCall& call);
    void TellPose(const ARCamera& camera);
    bool IsAtMarker() const;
    bool IsHost() const { return _native.Connected() && _native.IsHost(); }

    const EngineMemory::Share _held{157'286'400};
    NativeMultipeerNetworking& _native;
    std::unique_ptr<MarkerScanCoordinator> _scanCoordinator;
    bool _broadcastsPoses = true;
    int64_t _targetPoseLatency = 50;
    double _toldPose = 0;
};

}  // namespace Sightframe
