#pragma once

#include "sightframe/markers/MarkerMetadata.h"
#include "sightframe/markers/MarkerScanner.h"
#include "sightframe/networking/ARNetworking.h"

namespace Sightframe {

class NativeMultipeerNetworking;

// Tells the service where a code is, and who sees it: so it knows how devices stand to each other.
class NativeMarkerSyncer {
public:
    explicit NativeMarkerSyncer(IMultipeerNetworking& networking);
    void SendMarkerInformation(const std::vector<glm::vec3>& markerPointLocations);
    void ScanMarkerOnDevice(const ARCamera& camera, const std::vector<glm::vec2>& scannedPointLocations,
                            double timestamp);

private:
    bool IsValid() const;
    const Ref<NativeMultipeerNetworking> _native;
};

// Takes a device into the session that a code names, and lets it find out where it is there.
class MarkerScanCoordinator : public Owner {
public:
    MarkerScanCoordinator(Container& scope, IARNetworking& arNetworking);
    ~MarkerScanCoordinator() override { EndOwned(); }

    HandlerList<> Finished;
    bool HasFinished() const { return _hasFinished; }

    void InitializeForMarkerScanning(const std::vector<glm::vec3>& markerPointLocations) {
        _syncer.SendMarkerInformation(markerPointLocations);
    }
    void ScanForMarker(MarkerScanOption options, std::function<void(const MarkerMetadata&)> gotResult,
                       std::shared_ptr<IMarkerScanner> scanner,
                       std::shared_ptr<const IMetadataSerializer> deserializer);

private:
    void GotScanResult(const BarcodeParserResult& result);
    void Finish();

    Container& _scope;
    IARNetworking& _arNetworking;
    NativeMarkerSyncer _syncer;
    std::shared_ptr<IMarkerScanner> _scanner;
    std::shared_ptr<const IMetadataSerializer> _deserializer;
    std::function<void(const MarkerMetadata&)> _gotResult;
    std::optional<MarkerMetadata> _metadata;  // of the first code
    MarkerScanOption _options{};
    bool _hasFinished = false;
};

}  // namespace Sightframe
