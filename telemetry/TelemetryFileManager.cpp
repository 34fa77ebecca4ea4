/*
 * Stores each telemetry batch as a .dat file, lists those files and reads them back. The extension
 * is what marks a file as waiting: Read renames one that it can't use to .broken, and the listing
 * passes over it from then on.
 */
#include "telemetry/TelemetryFileManager.h"

#include "engine/device/Files.h"
#include "protocol/telemetry/ClientTelemetryPlatform.pb.h"
#include "runtime/messages/Message.h"
#include "telemetry/Channels.h"

namespace Corvane::Platform::Analytics::Telemetry {

namespace fs = std::filesystem;

TelemetryFileManager::TelemetryFileManager(fs::path dataDirectory)
    : _dataDirectory(std::move(dataDirectory)) {}

// For a time of 1000 the first name is _1000_1.dat. The counter keeps names apart that are not
// written yet; the check on disk is for files of earlier runs, as the counter starts again with
// each object.
fs::path TelemetryFileManager::GetDataFileName(int64_t nowMs) {
    for (;;) {
        const fs::path file =
            _dataDirectory / ("_" + std::to_string(nowMs) + "_" + std::to_string(++_fileCounter) + ".dat");
        if (!fs::exists(file)) return file;
    }
}

bool TelemetryFileManager::WriteToDisk(const fs::path& file, const ClientTelemetryBatchProto& batch) {
    return Files::Write(file, Orvex::MessageBytes(batch), false);
}

std::shared_ptr<ClientTelemetryBatchProto> TelemetryFileManager::Read(const fs::path& file) {
    auto batch = std::make_shared<ClientTelemetryBatchProto>();
    // A batch without events and metrics counts as unreadable too, so what Read returns has at
    // least one record.
    if (const auto bytes = Files::Read(file);
        bytes && Orvex::ParseMessage(*bytes, *batch) && batch->events_size() + batch->metrics_size() > 0)
        return batch;
    Log::ErrorToChannel(LogOptions::Flush, "PopTelemetryFromDisk: nobody can read {0}", file.string());
    std::error_code ignored;
    fs::rename(file, fs::path(file).replace_extension(".broken"), ignored);
    return nullptr;
}

std::vector<fs::path> TelemetryFileManager::GetTelemetryDataOnDisk() const {
    std::vector<fs::path> files;
    std::error_code missing;
    // With an error code a folder that doesn't exist gives an empty list instead of an exception.
    for (const auto& entry : fs::directory_iterator(_dataDirectory, missing))
        if (entry.path().extension() == ".dat") files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

void TelemetryFileManager::ClearAllDataFromDisk() const {
    std::error_code error;
    // This takes the folder itself along, with any .broken files in it.
    fs::remove_all(_dataDirectory, error);
    if (error) Log::ErrorToChannel(LogOptions::Flush, "ClearDataFromDisk: {0}", error.message());
}

}  // namespace Corvane::Platform::Analytics::Telemetry
