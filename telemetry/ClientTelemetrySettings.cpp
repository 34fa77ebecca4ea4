/*
 * Keeps the telemetry settings up to date and decides by them what is sampled and when to flush.
 * It starts with built-in values, and while there is consent and the game isn't paused, a timer
 * task asks the server again and again. A reply that differs replaces the settings object,
 * restarts the timer and raises ClientTelemetrySettingsUpdated.
 */
#include "telemetry/ClientTelemetrySettings.h"

#include "engine/core/FrameLoop.h"
#include "platform/plugin/RpcManager.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "rpc/calls/Platform.h"
#include "runtime/messages/Message.h"
#include "telemetry/Channels.h"
#include "telemetry/TelemetryConsent.h"

namespace Corvane::Platform::Analytics::Telemetry {

// Applied to the server's replies only; the built-in interval of 30 seconds stays below it until
// the first one is taken.
constexpr int64_t kLeastUpdateIntervalInSec = 300;

ClientTelemetrySettingsDownloader::ClientTelemetrySettingsDownloader(double randomSessionValue,
                                                                     bool isUploadEnabled)
    : _randomSessionValue(randomSessionValue) {
    auto settings = std::make_shared<ClientTelemetryClientSettingsProto>();
    settings->set_is_upload_enabled(isUploadEnabled);
    settings->set_max_upload_size_in_bytes(200000);
    settings->set_update_interval_in_sec(500);
    settings->set_settings_update_interval_in_sec(30);
    settings->set_max_envelope_queue_size(3);
    settings->set_sampling_probability(1);
    _settings = std::move(settings);
}

void ClientTelemetrySettingsDownloader::OnCreate() {
    _consent->Changed.Add(*this, &ClientTelemetrySettingsDownloader::ResumeSettingsUpdateTimer);
    ResumeSettingsUpdateTimer();
}

void ClientTelemetrySettingsDownloader::OnPause(bool paused) {
    _isPaused = paused;
    ResumeSettingsUpdateTimer();
}

bool ClientTelemetrySettingsDownloader::PlayerOptedOut() const {
    // Either id is enough to count as opted out.
    return _settings->player_external_pellora_id() == kOptedOut ||
           _settings->player_external_ua_id() == kOptedOut;
}

double ClientTelemetrySettingsDownloader::PlayerHashOrSessionValue() const {
    // The value is the same for all events of a player or session, so a given probability takes or
    // leaves them together.
    return _settings->use_player_based_sampling() ? _settings->player_hash() : _randomSessionValue;
}

SamplingResult ClientTelemetrySettingsDownloader::ShouldEventBeSampled(const std::string& typeName) const {
    const auto& special = _settings->special_sampling_probability_map();
    const auto found = special.find(typeName);
    // A special probability from the server goes before the list of events that are always
    // sampled.
    if (found == special.end() && AlwaysSampledEventNames.contains(typeName)) return {true, 1};
    const double probability = found != special.end() ? found->second : _settings->sampling_probability();
    // With a value of 0.3, a probability of 0.5 samples the event and 0.25 doesn't. The
    // probability is returned too, to be sent along with the event.
    return {PlayerHashOrSessionValue() <= probability, probability};
}

bool ClientTelemetrySettingsDownloader::ShouldMetricBeSampled() const {
    // Unlike events, metrics are not sampled on the built-in settings.
    return _isFromServer && PlayerHashOrSessionValue() <= _settings->sampling_probability();
}

void ClientTelemetrySettingsDownloader::ResumeSettingsUpdateTimer() {
    // The old loop is stopped first, so there is never more than one. The time of the last request
    // is kept, so a restart waits only for what remains.
    _timer.Stop();
    if (_consent->IsGiven() && !_isPaused) _timer = DownloadAgainAndAgain();
}

Task<> ClientTelemetrySettingsDownloader::DownloadAgainAndAgain() {
    for (;;) {
        if (_lastTimeSettingsUpdate) {
            const double due =
                *_lastTimeSettingsUpdate + double(_settings->settings_update_interval_in_sec());
            // With a request at 1000 and an interval of 300, a loop that starts at 1250 waits 50
            // seconds, and one at 1400 doesn't wait.
            co_await RealSeconds(std::max(0., due - Loop().clock.realTime));
        }
        DownloadSettings();
    }
}

void ClientTelemetrySettingsDownloader::DownloadSettings() {
    // Noted before the reply is known, so a failed request also waits a full interval before the
    // next.
    _lastTimeSettingsUpdate = Loop().clock.realTime;
    _rpcManager->Send(
        {{int32_t(Protos::PlatformClientAction::GET_CLIENT_TELEMETRY_SETTINGS),
          std::make_shared<ClientTelemetrySettingsRequestProto>(),
          [self = Ref<ClientTelemetrySettingsDownloader>(*this)](const Mimeo::ActionResponse& response) {
              if (self) self->OnReply(response);
          }}});
}

void ClientTelemetrySettingsDownloader::OnReply(const Mimeo::ActionResponse& response) {
    auto settings = Orvex::ParseMessage<ClientTelemetryClientSettingsProto>(response.Payload);
    if (response.RpcStatus == Mimeo::RpcStatus::Success && settings)
        UpdateTelemetrySetting(std::move(*settings));
    else
        Log::ErrorToChannel(LogOptions::Settings, "DownloadSettings-Future: {0}", response.RpcStatus);
}

void ClientTelemetrySettingsDownloader::UpdateTelemetrySetting(
    ClientTelemetryClientSettingsProto newSettings) {
    // Raised before the comparison: a server that keeps sending 60 is stored as 300 and then
    // counts as unchanged.
    newSettings.set_settings_update_interval_in_sec(
        std::max(newSettings.settings_update_interval_in_sec(), kLeastUpdateIntervalInSec));
    // The first reply can't stop here, since its interval is at least 300 and the built-in one is
    // 30, so _isFromServer does get set.
    if (Orvex::MessageEqual()(newSettings, *_settings)) return;
    const TelemetrySettings old = std::exchange(
        _settings, std::make_shared<ClientTelemetryClientSettingsProto>(std::move(newSettings)));
    _isFromServer = true;
    // Without this the running wait would still end by the old interval.
    ResumeSettingsUpdateTimer();
    ClientTelemetrySettingsUpdated(*old, *_settings);
    Log::InfoToChannel(LogOptions::Settings, "Completed updating settings.");
}

bool IsFlushConditionsMet(const ClientTelemetryClientSettingsProto& settings, int64_t envelopeSize,
                          double secondsSinceLastUpdate) {
    // Both limits must be exceeded, not just reached: at 500 seconds and 200000 bytes the built-in
    // settings don't flush yet, while 200001 bytes do.
    return double(settings.update_interval_in_sec()) < secondsSinceLastUpdate ||
           settings.max_upload_size_in_bytes() < envelopeSize;
}

}  // namespace Corvane::Platform::Analytics::Telemetry
