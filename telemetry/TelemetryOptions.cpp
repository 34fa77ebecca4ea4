/*
 * Fills the options from a JSON file; a key that is absent leaves its option empty.
 */
#include "telemetry/TelemetryOptions.h"

#include <nlohmann/json.hpp>

#include "engine/device/Json.h"

namespace Corvane::Platform::Analytics::Telemetry {

TelemetryOptions::TelemetryOptions(const std::filesystem::path& file) {
    const nlohmann::json options = LoadJson(file);
    // Calling value() on anything but an object throws, so without one all options stay empty.
    if (!options.is_object()) return;
    ApplicationIdentifier = options.value("applicationIdentifier", "");
    AttributionAppToken = options.value("attributionAppToken", "");
    PelloraTelemetryDirectory = options.value("pelloraTelemetryDirectory", "");
}

}  // namespace Corvane::Platform::Analytics::Telemetry
