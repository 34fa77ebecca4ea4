/*
 * Names the channels that telemetry logs to, as compile-time strings with a common prefix, and
 * gives the logger a short alias for the code in this namespace.
 */
#pragma once

#include "runtime/log/Log.h"

namespace Corvane::Platform::Analytics::Telemetry {

using Log = Debugging::Log;

// Where telemetry writes its lines.
namespace LogOptions {
inline constexpr std::string_view Basic = "CTEL_PLAT Basic", Pellora = "CTEL_PLAT Pellora",
                                  GameTelemetry = "CTEL_PLAT GameTelemetry",
                                  CommonTelemetry = "CTEL_PLAT CommonTelemetry", Flush = "CTEL_PLAT Flush",
                                  Settings = "CTEL_PLAT Settings";
}

}  // namespace Corvane::Platform::Analytics::Telemetry
