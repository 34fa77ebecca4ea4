#pragma once

#include <filesystem>
#include <memory>
#include <vector>

namespace Corvane::Platform::Analytics::Telemetry {

class ClientTelemetryBatchProto;

// Keeps batches that the server doesn't have yet, each in a file of a folder that holds nothing else. Such a
// file is always whole.
class TelemetryFileManager {
public:
    explicit TelemetryFileManager(std::filesystem::path dataDirectory);

    // The name for another one.
    std::filesystem::path GetDataFileName(int64_t nowMs);
    static bool WriteToDisk(const std::filesystem::path& file, const ClientTelemetryBatchProto& batch);
    // Null when nobody can read it; it is out of the way then.
    static std::shared_ptr<ClientTelemetryBatchProto> Read(const std::filesystem::path& file);
    // The oldest first.
    std::vector<std::filesystem::path> GetTelemetryDataOnDisk() const;
    void ClearAllDataFromDisk() const;

private:
    const std::filesystem::path _dataDirectory;
    int64_t _fileCounter = 0;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
