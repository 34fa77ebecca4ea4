/*
 * Moves records through three stages: a pending batch for each scope in _envelopes, closed batches
 * in _waiting, and the single one under way in _sent. Flush takes batches from the first stage to
 * the second, UploadNext from the second to the third, and OnRpcComplete either deletes the file
 * or puts the batch back in the queue. Nothing here runs on a timer: progress depends on the
 * owner's calls, which also bring the time.
 */
#include "telemetry/TelemetryUploader.h"

#include <google/protobuf/io/coded_stream.h>

#include "engine/device/Files.h"
#include "protocol/telemetry/ClientTelemetryPlatform.pb.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "telemetry/Channels.h"

namespace Corvane::Platform::Analytics::Telemetry {

constexpr double kPauseAfterFailure = 30;

TelemetryUploader::TelemetryUploader(std::filesystem::path directoryOnDisk, TelemetrySettings settings,
                                     Send send, double now, std::filesystem::path popOnlyDirectory)
    : _files(std::move(directoryOnDisk)),
      _settings(std::move(settings)),
      _send(std::move(send)),
      _lastTimeUpdate(now) {
    // Batches left on disk are queued by file name alone; their records stay null until UploadNext
    // reads them, so a long backlog takes little memory.
    const auto add = [this](const TelemetryFileManager& files) {
        for (auto& file : files.GetTelemetryDataOnDisk())
            _waiting.push_back({.file = std::move(file), .isStored = true});
    };
    add(_files);
    if (!popOnlyDirectory.empty()) add(TelemetryFileManager(std::move(popOnlyDirectory)));
}

// Finds or opens the scope's batch and counts the next record in before it is added. The caller
// must add that record right away, or size and contents part.
TelemetryUploader::Batch& TelemetryUploader::Pending(int scopeId, const ClientTelemetryRecordProto& next) {
    Batch& batch = _envelopes[scopeId];
    if (!batch.records) {
        batch.file = _files.GetDataFileName(next.client_timestamp_ms());
        batch.records = std::make_shared<ClientTelemetryBatchProto>();
        batch.records->set_telemetry_scope_id(ClientTelemetryBatchProto::TelemetryScopeId(scopeId));
        batch.records->set_api_version("1");
        batch.records->set_message_version("1");
        batch.size = int64_t(batch.records->ByteSizeLong());
    }
    const auto length = uint32_t(next.ByteSizeLong());
    // In a protobuf message a nested record takes a tag, here counted as one byte, its length as a
    // varint and its bytes: 300 bytes add 1 + 2 + 300 = 303.
    batch.size += 1 + google::protobuf::io::CodedOutputStream::VarintSize32(length) + length;
    // A file written earlier lacks the new record, so the next Write has to replace it.
    batch.isStored = false;
    return batch;
}

// Pending can still measure the record: std::move is only a cast, and the contents move with the
// assignment, after Pending has returned.
void TelemetryUploader::AddEvent(int scopeId, ClientTelemetryRecordProto record) {
    *Pending(scopeId, record).records->add_events() = std::move(record);
}

void TelemetryUploader::AddMetric(int scopeId, ClientTelemetryRecordProto record) {
    *Pending(scopeId, record).records->add_metrics() = std::move(record);
}

void TelemetryUploader::ConditionalFlush(double now) {
    UploadNext(now);
    int64_t size = 0;
    // The limit applies to all scopes together, and a flush closes all of them, small ones too.
    for (const auto& [scopeId, batch] : _envelopes) size += batch.size;
    if (IsFlushConditionsMet(*_settings, size, now - _lastTimeUpdate)) Flush(now);
}

void TelemetryUploader::Flush(double now) {
    // Without consent the pending batches stay open and go on growing. A pause doesn't stop a
    // flush, only the sending after it.
    if (!_isEnabled || _envelopes.empty()) return;
    for (auto& [scopeId, batch] : _envelopes) {
        // If the write fails, the batch still queues with its records in memory, and Store tries
        // again later.
        Write(batch);
        _waiting.push_back(std::move(batch));
    }
    _envelopes.clear();
    _lastTimeUpdate = now;
    UploadNext(now);
}

void TelemetryUploader::Store() {
    for (auto& [scopeId, batch] : _envelopes) Write(batch);
    for (Batch& batch : _waiting) {  // there may be room on the disk again
        Write(batch);
        // Only a batch whose file was written may drop its records; otherwise they would be lost.
        if (batch.isStored) batch.records = nullptr;
    }
}

void TelemetryUploader::Write(Batch& batch) {
    if (!batch.isStored) batch.isStored = TelemetryFileManager::WriteToDisk(batch.file, *batch.records);
}

void TelemetryUploader::UploadNext(double now) {
    if (!_isEnabled || _isPaused || !_settings->is_upload_enabled() || now < _nextAttempt) return;
    // Goes on past files that can't be read and stops at the first batch that is sent, since _sent
    // then blocks the loop until the answer.
    while (!_sent && !_waiting.empty()) {
        Batch batch = std::move(_waiting.front());
        _waiting.pop_front();
        const auto records = batch.records ? batch.records : TelemetryFileManager::Read(batch.file);
        if (!records) continue;
        _sent = std::move(batch);
        _send(_sent->file, records);
    }
}

void TelemetryUploader::OnTelemetrySettingsUpdated(TelemetrySettings newSettings, double now) {
    _settings = std::move(newSettings);
    ConditionalFlush(now);
}

void TelemetryUploader::OnRpcComplete(const std::filesystem::path& file, Mimeo::RpcStatus status,
                                      double now) {
    if (!_sent || _sent->file != file) return;  // cleared meanwhile
    _lastTimeUpdate = now;
    if (status == Mimeo::RpcStatus::Success) {
        Log::InfoToChannel(LogOptions::Flush, "Rpc upload succeeded.");
        Files::Delete(file);
    } else {
        Log::ErrorToChannel(LogOptions::Flush, "OnRpcComplete: Rpc upload error status: {0}", status);
        _waiting.push_back(std::move(*_sent));  // behind those that may fare better
        // A failure at 100 holds back every upload until 130, other batches included; the call of
        // UploadNext below then returns at once.
        _nextAttempt = now + kPauseAfterFailure;
    }
    // Needed after a failure too: a moved-from batch still fills the optional and would block all
    // further sending.
    _sent.reset();
    UploadNext(now);
}

void TelemetryUploader::Clear() {
    _envelopes.clear();
    _waiting.clear();
    // An answer that is still on its way finds no batch here and is ignored.
    _sent.reset();
    _files.ClearAllDataFromDisk();
}

}  // namespace Corvane::Platform::Analytics::Telemetry
