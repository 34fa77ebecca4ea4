/*
 * Collects telemetry on the main thread and hands it to a worker thread that batches, stores and
 * uploads it. RecordEvent and RecordMetric only append to _recorded; once a frame HandOver moves
 * the list to the worker, where Add turns each entry into a record for the uploader. Uploads come
 * back to the main loop for the RPC, and their result returns to the worker through Do. The
 * uploader and _ids belong to the worker, so other code reaches them only through posted work,
 * which relies on tasks running in the order they were posted.
 */
#include "telemetry/ClientTelemetryService.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/wire_format_lite.h>

#include "engine/core/FrameLoop.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "platform/auth/AuthService.h"
#include "platform/plugin/DeviceManager.h"
#include "platform/plugin/RpcManager.h"
#include "protocol/telemetry/ClientTelemetryMetric.pb.h"
#include "protocol/telemetry/ClientTelemetryPlatform.pb.h"
#include "protocol/telemetry/CommonTelemetry.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "rpc/calls/Platform.h"
#include "telemetry/Channels.h"
#include "telemetry/TelemetryConsent.h"
#include "telemetry/TelemetryOptions.h"
#include "telemetry/TelemetryUploader.h"
#include "telemetry/marketing/PelloraSender.h"

namespace Corvane::Platform::Analytics::Telemetry {

using google::protobuf::Descriptor;
using google::protobuf::Message;
using google::protobuf::internal::WireFormatLite;
using Ledgerline::Proto::OrvexClientTelemetryPelloraProto;

namespace {

// The scope whose envelope has a member for the event, and that member's tag.
struct Member {
    int scopeId;
    uint32_t tag;
};

// Gives null for an event that neither envelope has, which RecordEvent then drops. The table is
// built from the envelopes' descriptors at the first call, so a new event in the protocol needs no
// change here.
const Member* FindMember(const Descriptor* event) {
    static const auto kMembers = [] {
        std::unordered_map<const Descriptor*, Member> all;
        const auto add = [&](const Descriptor& envelope, int scopeId) {
            const auto& members = *envelope.FindOneofByName("telemetry_data");
            for (int i = 0; i < members.field_count(); ++i)
                all[members.field(i)->message_type()] = {
                    // A tag is the field number shifted left by three bits plus the wire type,
                    // here 2: field 5 gives 42.
                    scopeId, WireFormatLite::MakeTag(members.field(i)->number(),
                                                     WireFormatLite::WIRETYPE_LENGTH_DELIMITED)};
        };
        add(*OrvexClientTelemetryPelloraProto::descriptor(), ClientTelemetryBatchProto::GAME);
        add(*ApprovedCommonTelemetryProto::descriptor(), ClientTelemetryBatchProto::COMMON);
        return all;
    }();
    const auto found = kMembers.find(event);
    return found == kMembers.end() ? nullptr : &found->second;
}

// The envelope with that event alone.
std::string InEnvelope(uint32_t tag, const Message& event) {
    std::string envelope;
    google::protobuf::io::StringOutputStream stream(&envelope);
    google::protobuf::io::CodedOutputStream output(&stream);
    output.WriteTag(tag);
    // ByteSizeLong also caches the sizes that SerializeWithCachedSizes reads, so it has to come
    // first.
    output.WriteVarint32(uint32_t(event.ByteSizeLong()));
    event.SerializeWithCachedSizes(&output);
    // The stream hands out more room than is used. Trim gives the rest back; without it the
    // returned string would end in stray bytes.
    output.Trim();
    return envelope;
}

int64_t Milliseconds(DateTime time) {
    return std::chrono::duration_cast<std::chrono::milliseconds>(time.Reading).count();
}

}  // namespace

// Both are defined here because the header only declares TelemetryUploader, and unique_ptr needs
// the whole type to delete it.
ClientTelemetryService::ClientTelemetryService() = default;
ClientTelemetryService::~ClientTelemetryService() = default;

void ClientTelemetryService::OnCreate() {
    // Makes sure that _filters isn't null when the first records are handed over.
    SetContext("", "");
    // Posted before any other work, since Do uses the uploader without a check. Settings, paths
    // and time are read here on the main thread and travel as copies.
    _worker.Post([this, folder = _files->Data() / "telemetry", settings = _settings->Current(),
                  popOnly = _options->PelloraTelemetryDirectory, now = Loop().clock.realTime] {
        _uploader = std::make_unique<TelemetryUploader>(
            folder, settings, std::bind_front(&ClientTelemetryService::UploadWithRpc, this), now, popOnly);
    });
    _authService->OnConnected.Add(*this, &ClientTelemetryService::OnConnected);
    _consent->Changed.Add(*this, [this](bool isGiven) {
        // The uploader hears of the consent before the log-in event is recorded and handed over.
        OnConsentChanged();
        if (!isGiven) return;
        CommonTelemetryLogIn logIn;
        logIn.set_timestamp_ms(Milliseconds(DateTime::UtcNow()));
        RecordEvent(logIn);
    });
    _settings->ClientTelemetrySettingsUpdated.Add(*this, [this] {
        OnConsentChanged();
        Do([settings = _settings->Current()](auto& uploader, double now) {
            uploader.OnTelemetrySettingsUpdated(settings, now);
        });
    });
}

void ClientTelemetryService::SetContext(std::string networkConnectivityType, std::string gameContext) {
    // A new object is built each time, because the worker may still be reading the last one.
    // Records not yet handed over get the new context as well, since HandOver takes the filters at
    // that moment.
    const auto filters = std::make_shared<ClientTelemetryCommonFilterProto>();
    filters->set_application_identifier(_options->ApplicationIdentifier);
    filters->set_operating_system_name(_device->operatingSystem);
    filters->set_device_model(_device->model);
    filters->set_locale_country_code(_deviceManager->CountryCode());
    filters->set_locale_language_code(_deviceManager->LanguageCode());
    filters->set_network_connectivity_type(std::move(networkConnectivityType));
    filters->set_game_context(std::move(gameContext));
    _filters = filters;
}

bool ClientTelemetryService::IsEnabled() const { return _consent->IsGiven() && !_settings->PlayerOptedOut(); }

void ClientTelemetryService::OnConsentChanged() {
    Do([isEnabled = IsEnabled()](auto& uploader, double) { uploader.SetEnabled(isEnabled); });
    // An opt-out also throws away what is waiting; consent that is merely missing only disables
    // the uploader.
    if (_settings->PlayerOptedOut()) Clear();
}

// What somebody else left on the device must not go out from a minor's account.
void ClientTelemetryService::OnConnected(bool isConnected) {
    if (isConnected && _authService->IsMinor()) Clear();
}

void ClientTelemetryService::Clear() {
    // Waiting records are in two places, those of this frame here and the rest with the uploader,
    // so both are emptied.
    _recorded.clear();
    Do([](auto& uploader, double) { uploader.Clear(); });
}

void ClientTelemetryService::RecordEvent(const Message& event) {
    const Member* member = FindMember(event.GetDescriptor());
    if (!member || !IsEnabled()) return;
    // Comes before sampling, so the optional sender gets each enabled game event, even one that is
    // sampled out below.
    if (_pelloraSender && member->scopeId == ClientTelemetryBatchProto::GAME)
        _pelloraSender->SendApproved(event);
    const std::string& name = event.GetDescriptor()->name();
    const auto [shouldBeSampled, usedProbability] = _settings->ShouldEventBeSampled(name);
    if (shouldBeSampled)
        _recorded.push_back(
            {member->scopeId, InEnvelope(member->tag, event), DateTime::UtcNow(), usedProbability});
    // Set even for an event that was sampled out, so that HandOver still runs and carries out a
    // forced flush.
    _hasRecorded = true;
    // Adds to the flag, so a later event in the same frame can't take back a flush that an earlier
    // one asked for.
    _mustFlush |= _settings->ShouldEventBeForceFlushed(name);
}

void ClientTelemetryService::RecordMetric(int32_t metricType, bool value, int metricKind) {
    if (!IsEnabled() || !_settings->ShouldMetricBeSampled())
        return Log::InfoToChannel(LogOptions::GameTelemetry, "RecordMetric - Disabled.");
    Datapoint datapoint;
    datapoint.set_boolean(value);
    datapoint.set_kind(Datapoint::Kind(metricKind));
    // The metricType is what tells a metric from an event in Add.
    _recorded.push_back({.scopeId = ClientTelemetryBatchProto::GAME,
                         .message = datapoint.SerializeAsString(),
                         .time = DateTime::UtcNow(),
                         .metricType = metricType});
    _hasRecorded = true;
}

void ClientTelemetryService::OnLateUpdate() {
    if (_hasRecorded) HandOver();
}

void ClientTelemetryService::HandOver() {
    // The exchanges leave an empty list and a cleared flag for the next frame. The filters are
    // shared, not copied, as they are never changed once set.
    Do([this, recorded = std::exchange(_recorded, {}), filters = _filters,
        mustFlush = std::exchange(_mustFlush, false)](auto& uploader, double now) mutable {
        for (Recorded& next : recorded) {
            Add(std::move(next), *filters);
            // Tested after each record and not just at the end, so a long list needn't go into a
            // single batch.
            uploader.ConditionalFlush(now);
        }
        mustFlush ? uploader.Flush(now) : uploader.ConditionalFlush(now);
        uploader.Store();
    });
    _hasRecorded = false;
}

void ClientTelemetryService::Add(Recorded recorded, const ClientTelemetryCommonFilterProto& filters) {
    ClientTelemetryRecordProto record;
    // The id is made from the time of recording, not of the hand-over, and from UTC, while the
    // client timestamp below is local time.
    record.set_record_id(_ids.Next(Milliseconds(recorded.time)));
    record.set_client_timestamp_ms(Milliseconds(recorded.time.ToLocal()));
    record.set_encoded_message(std::move(recorded.message));
    // Metrics leave here, without common filters or a sampling probability.
    if (recorded.metricType) {
        record.set_metric_id(*recorded.metricType);
        return _uploader->AddMetric(recorded.scopeId, std::move(record));
    }
    *record.mutable_common_filters() = filters;
    // The probability differs between events, so it is set on the record's own copy of the
    // filters.
    record.mutable_common_filters()->set_sampling_probability(recorded.samplingProbability);
    _uploader->AddEvent(recorded.scopeId, std::move(record));
}

void ClientTelemetryService::UploadWithRpc(const std::filesystem::path& file,
                                           std::shared_ptr<const ClientTelemetryBatchProto> batch) {
    // The uploader calls this on the worker, but the RPC manager and the consent are used on the
    // main thread.
    Loop().posted.Post([this, isAlive = _isAlive, file, batch = std::move(batch)] {
        // The service may be gone by the time this runs, so the shared flag is looked at before
        // any member.
        if (!*isAlive) return;
        const auto complete = [this, file](Mimeo::RpcStatus status) {
            Do([=](auto& uploader, double now) { uploader.OnRpcComplete(file, status, now); });
        };
        // Consent may have been withdrawn while this waited. The uploader still gets a result for
        // the file.
        if (!IsEnabled()) return complete(Mimeo::RpcStatus::CancelledRequest);
        _rpcManager->Send({{int32_t(Protos::PlatformClientAction::COLLECT_CLIENT_TELEMETRY), batch,
                            [isAlive, complete](const Mimeo::ActionResponse& response) {
                                if (*isAlive) complete(response.RpcStatus);
                            }}});
    });
}

void ClientTelemetryService::Do(std::function<void(TelemetryUploader&, double)> work) {
    // The time is taken when the work is posted, not when it runs, so the worker never touches the
    // frame clock.
    _worker.Post([this, work = std::move(work), now = Loop().clock.realTime] { work(*_uploader, now); });
}

void ClientTelemetryService::Flush() {
    // First the records of this frame, or the flush would miss them.
    HandOver();
    Do([](auto& uploader, double now) { uploader.Flush(now); });
}

void ClientTelemetryService::Finish() {
    HandOver();
    _worker.Finish();
}

void ClientTelemetryService::OnPause(bool paused) {
    // Posted ahead of the flush, so the uploader already knows of the pause when that runs.
    Do([paused](auto& uploader, double) { uploader.SetPaused(paused); });
    if (paused) Flush();
}

void ClientTelemetryService::OnDestroy() {
    *_isAlive = false;
    // The last records still go to the worker to be stored. Uploads that reach the main loop from
    // now on are dropped by the _isAlive check.
    HandOver();
}

}  // namespace Corvane::Platform::Analytics::Telemetry
