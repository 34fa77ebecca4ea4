#pragma once

#include "runtime/log/Log.h"

namespace Corvane::Platform::Maps {

// The map's lines have a channel of their own.
inline void LogError(std::string_view message) {
    Debugging::Log::LogToChannel("Maps", Debugging::LogLevel::Error, message);
}

}  // namespace Corvane::Platform::Maps
