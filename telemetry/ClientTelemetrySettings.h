#pragma once

#include <set>

#include "engine/core/HandlerList.h"
#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Corvane::Platform::Mimeo {
class RpcManager;
struct ActionResponse;
}  // namespace Corvane::Platform::Mimeo

namespace Corvane::Platform::Analytics::Telemetry {

class ClientTelemetryClientSettingsProto;
class TelemetryConsent;

using TelemetrySettings = std::shared_ptr<const ClientTelemetryClientSettingsProto>;

struct SamplingResult {
    bool ShouldBeSampled;
    double UsedProbability;
};

// What the server wants to hear and how often. Asks it as soon as the player agrees, and then again and
// again.
class ClientTelemetrySettingsDownloader : public Service {
public:
    static constexpr const char* kOptedOut = "OPT_OUT";

    // The draw, from 0 to below 1, decides which events this run of the game records.
    explicit ClientTelemetrySettingsDownloader(double randomSessionValue, bool isUploadEnabled = false);

    HandlerList<const ClientTelemetryClientSettingsProto&, const ClientTelemetryClientSettingsProto&>
        ClientTelemetrySettingsUpdated;  // with the old and the new ones

    // Replaced as a whole, never changed.
    const TelemetrySettings& Current() const { return _settings; }
    // Whoever has opted out of marketing or advertising is left alone altogether.
    bool PlayerOptedOut() const;

    // By the name of the event's message.
    std::set<std::string, std::less<>> AlwaysSampledEventNames{"CommonTelemetryLogIn"};
    std::set<std::string, std::less<>> AlwaysFlushedEventNames{"CommonTelemetryLogIn"};
    SamplingResult ShouldEventBeSampled(const std::string& typeName) const;
    bool ShouldEventBeForceFlushed(std::string_view typeName) const {
        return AlwaysFlushedEventNames.contains(typeName);
    }
    bool ShouldMetricBeSampled() const;

    void UpdateTelemetrySetting(ClientTelemetryClientSettingsProto newSettings);

    void OnCreate() override;
    void OnPause(bool paused) override;

private:
    void ResumeSettingsUpdateTimer();
    Task<> DownloadAgainAndAgain();
    void DownloadSettings();
    void OnReply(const Mimeo::ActionResponse& response);
    double PlayerHashOrSessionValue() const;

    Inject<Mimeo::RpcManager> _rpcManager;
    Inject<TelemetryConsent> _consent;
    const double _randomSessionValue;
    TelemetrySettings _settings;
    Task<> _timer;
    std::optional<double> _lastTimeSettingsUpdate;  // real time
    bool _isPaused = false, _isFromServer = false;
};

// Whether batches of that size, the last of which was closed so long ago, have to go.
bool IsFlushConditionsMet(const ClientTelemetryClientSettingsProto& settings, int64_t envelopeSize,
                          double secondsSinceLastUpdate);

}  // namespace Corvane::Platform::Analytics::Telemetry
