#pragma once

#include <deque>

#include "engine/data/InsertionMap.h"
#include "platform/plugin/N2Api.h"
#include "telemetry/ClientTelemetrySettings.h"
#include "telemetry/TelemetryFileManager.h"

namespace Corvane::Platform::Analytics::Telemetry {

class ClientTelemetryRecordProto;

// Gathers records in a batch for each scope, closes the batches when it is time and sends one after the
// other. Each is on disk from its first record until the server has it: a lost answer means that it comes
// twice, and the server knows its records by their ids. Belongs to one thread; times are seconds of any
// steady clock.
class TelemetryUploader {
public:
    // The answer to a batch comes to OnRpcComplete, with the same file.
    using Send = std::function<void(const std::filesystem::path& file,
                                    std::shared_ptr<const ClientTelemetryBatchProto> batch)>;

    // Another folder may hold batches that somebody else has left.
    TelemetryUploader(std::filesystem::path directoryOnDisk, TelemetrySettings settings, Send send,
                      double now, std::filesystem::path popOnlyDirectory = {});

    // By a TelemetryScopeId.
    void AddEvent(int scopeId, ClientTelemetryRecordProto record);
    void AddMetric(int scopeId, ClientTelemetryRecordProto record);
    // After each record: sends what waits, and what is pending once there is enough of it.
    void ConditionalFlush(double now);
    void Flush(double now);
    // Writes what is new.
    void Store();

    // Without the player's consent nothing is sent.
    void SetEnabled(bool isEnabled) { _isEnabled = isEnabled; }
    void SetPaused(bool isPaused) { _isPaused = isPaused; }
    void OnTelemetrySettingsUpdated(TelemetrySettings newSettings, double now);
    void OnRpcComplete(const std::filesystem::path& file, Mimeo::RpcStatus status, double now);
    // Forgets everything.
    void Clear();

private:
    struct Batch {
        std::filesystem::path file;
        std::shared_ptr<ClientTelemetryBatchProto> records;  // null when only the file has them
        int64_t size = 0;                                    // as bytes
        bool isStored = false;
    };

    Batch& Pending(int scopeId, const ClientTelemetryRecordProto& next);
    static void Write(Batch& batch);
    void UploadNext(double now);

    TelemetryFileManager _files;
    TelemetrySettings _settings;
    const Send _send;
    InsertionMap<int, Batch> _envelopes;
    std::deque<Batch> _waiting;
    std::optional<Batch> _sent;
    double _lastTimeUpdate, _nextAttempt = 0;
    bool _isEnabled = false, _isPaused = false;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
