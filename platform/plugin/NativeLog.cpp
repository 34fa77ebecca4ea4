/*
 * Carries log lines from the operating system's side into the log channel they name, and sends
 * limits on the level of detail the other way. Levels cross as names in capitals, so both
 * directions convert with ToUpper.
 */
#include "platform/plugin/NativeLog.h"

#include "engine/text/Culture.h"

namespace Corvane::Platform::NativeUtil {

using Debugging::Log;
using Debugging::LogLevel;

static void Receive(std::string_view channel, std::string_view levelName, std::string_view message) {
    // Only the enum's own name is raised to capitals. A level that arrives in lower case therefore
    // matches nothing, and its message is dropped with an error.
    for (const Engine::EnumEntry& level : EnumEntries(LogLevel()))
        if (Engine::ToUpper(level.Name) == levelName)
            return Log::LogToChannel(channel, LogLevel(level.Value), "[native] {0}", message);
    Log::Error("Received invalid value for log level: '{0}'.  Ignoring message", levelName);
}

void NativeLog::OnCreate() { _handler->Start(Receive); }

void NativeLog::SetDefaultMaxLogLevel(LogLevel level) {
    _handler->SetDefaultMaxLogLevel(Engine::ToUpper(Engine::EnumName(level)));
}

void NativeLog::SetChannelMaxLogLevel(std::string_view channel, LogLevel level) {
    _handler->SetChannelMaxLogLevel(channel, Engine::ToUpper(Engine::EnumName(level)));
}

}  // namespace Corvane::Platform::NativeUtil
