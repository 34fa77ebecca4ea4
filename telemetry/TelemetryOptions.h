#pragma once

#include <filesystem>
#include <string>

namespace Corvane::Platform::Analytics::Telemetry {

// How this build of the game is known to others.
struct TelemetryOptions {
    explicit TelemetryOptions(const std::filesystem::path& file);

    std::string ApplicationIdentifier;
    std::string AttributionAppToken;  // without one nobody is told where players come from
    // Where the marketing library leaves batches of its own, if it does.
    std::filesystem::path PelloraTelemetryDirectory;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
