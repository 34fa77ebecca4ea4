/*
 * Tells clients how to send their telemetry and keeps what they send as readable lines in
 * World.Telemetry, a batch's events before its metrics. Both calls are open to Anybody and return
 * 1 whatever the batch holds.
 */
#include "protocol/telemetry/ClientTelemetryMetric.pb.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "protocol/telemetry/CommonTelemetry.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "rpc/calls/Platform.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Corvane::Platform::Analytics::Telemetry;

// "LevelUpTelemetryProto current_level: 5"
static std::string Told(const ClientTelemetryRecordProto& record, int scope) {
    // The scope decides which type the bytes are read as: COMMON has its own, any other scope
    // falls to the second. The envelope comes in by value, as an empty message to parse into.
    const auto read = [&](auto envelope) {
        ParseMessage(record.encoded_message(), envelope);
        std::vector<const google::protobuf::FieldDescriptor*> members;
        envelope.GetReflection()->ListFields(envelope, &members);
        if (members.empty()) return std::string("nothing");
        // ListFields gives the set fields in the order of their numbers, and only the first is
        // told. It has to be a message field, as GetMessage takes no other.
        const auto& event = envelope.GetReflection()->GetMessage(envelope, members[0]);
        return event.GetDescriptor()->name() + " " + event.ShortDebugString();
    };
    return scope == ClientTelemetryBatchProto::COMMON
               ? read(ApprovedCommonTelemetryProto())
               : read(Ledgerline::Proto::OrvexClientTelemetryPelloraProto());
}

Actions TelemetryRules() {
    static constexpr ActionRow kRows[] = {
        On<PlatformClientAction::GET_CLIENT_TELEMETRY_SETTINGS, Anybody>(
            [](Player& player, const auto&, auto& reply) {
                reply.set_is_upload_enabled(true);
                reply.set_max_upload_size_in_bytes(200000);
                reply.set_update_interval_in_sec(500);
                reply.set_settings_update_interval_in_sec(300);
                // A probability of 1 asks for every event, not for a sample.
                reply.set_sampling_probability(1);
                // Made from the player's id, so the same player is given the same two ids each
                // time.
                reply.set_player_external_pellora_id("pellora-" + player.Id);
                reply.set_player_external_ua_id("ua-" + player.Id);
                return 1;
            }),
        On<PlatformClientAction::COLLECT_CLIENT_TELEMETRY, Anybody>(
            [](Player& player, const auto& batch, auto&) {
                for (const auto& event : batch.events())
                    player.World.Telemetry.push_back(Told(event, batch.telemetry_scope_id()));
                for (const auto& metric : batch.metrics())
                    player.World.Telemetry.push_back("metric " + std::to_string(metric.metric_id()));
                return 1;
            }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
