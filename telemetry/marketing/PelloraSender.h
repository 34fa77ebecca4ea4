#pragma once

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "telemetry/marketing/PropertyPaths.h"

namespace Engine {
class Files;
}
namespace Corvane::Platform::Analytics::Telemetry {
class ClientTelemetrySettingsDownloader;
}  // namespace Corvane::Platform::Analytics::Telemetry

namespace Corvane::Platform::Marketing {

class PelloraWrapper;

// Tells the marketing library what it may know of the game's events, by a list that is shipped with the game.
class PelloraSender : public Service {
public:
    static constexpr const char* kApprovedList = "OrvexPelloraValidation.xml";

    // For events that the player lets us know of.
    void SendApproved(const google::protobuf::Message& event);

    void OnCreate() override;

private:
    void OnSettingsUpdated(const Analytics::Telemetry::ClientTelemetryClientSettingsProto& old,
                           const Analytics::Telemetry::ClientTelemetryClientSettingsProto& settings);

    Inject<Files> _files;
    Inject<Analytics::Telemetry::ClientTelemetrySettingsDownloader> _settings;
    Inject<PelloraWrapper> _wrapper;
    PropertyPaths _approvedEvents, _approvedAttributes;
};

}  // namespace Corvane::Platform::Marketing
