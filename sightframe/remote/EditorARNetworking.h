#pragma once

#include "sightframe/networking/ARNetworking.h"
#include "sightframe/remote/EditorMultipeerNetworking.h"

namespace Sightframe {

// For an app at a desk: the phone at the other end of the link
// is in the place, and tells where the others are.
class EditorARNetworking : public IARNetworking {
public:
    // Over a session that is there already.
    EditorARNetworking(Container& scope, IARSession& session, EditorMultipeerNetworking& networking,
                       const ServerConfiguration& configuration = ServerConfiguration::ARBE());
    // Opens one, which has to outlive this.
    static std::pair<std::unique_ptr<EditorMultipeerNetworking>, std::unique_ptr<EditorARNetworking>> Open(
        Container& scope, IARSession& session,
        const ServerConfiguration& configuration = ServerConfiguration::ARBE());
    ~EditorARNetworking() override;

    void InitializeForMarkerScanning(const std::vector<glm::vec3>& markerPointLocations) override;
    // Raises a failure: a desk sees nothing.
    void ScanForMarker(MarkerScanOption options, std::function<void(const MarkerMetadata&)> gotResult,
                       std::shared_ptr<IMarkerScanner> scanner,
                       std::shared_ptr<const IMetadataSerializer> deserializer) override;

private:
    RemoteConnection& _link;
    std::unique_ptr<MarkerScanCoordinator> _scanCoordinator;
    bool _phoneHasEnded = false;
};

}  // namespace Sightframe
