#pragma once

#include <functional>
#include <string>

#include "engine/text/Format.h"
#include "platform/plugin/N2Api.h"

// The bridge's log. Lines go to the client's handler, on the main thread, and from Info upwards to the
// plugin's own log. Usable from any thread. Accounts, credentials and positions have no place in it.
namespace Corvane::Platform::Mimeo::LogApi {

using Handler = std::function<void(LogLevel, const std::string&)>;

// Main thread. Lines more detailed than the level do not reach the handler.
void SetHandler(Handler handler, LogLevel level);
void SetLevel(LogLevel level);
// Where lines are forwarded to, or null.
void SetPlugin(const N2NativeBindings* table);

void Write(LogLevel level, const char* group, std::string_view message,
           std::span<const Engine::FormatArg> args);

template <class... Args>
void Log(LogLevel level, const char* group, std::string_view message, const Args&... args) {
    Write(level, group, message, std::initializer_list<Engine::FormatArg>{Engine::FormatArg(args)...});
}

// An error line unless the condition holds; the caller goes on.
template <class... Args>
void Assert(bool condition, std::string_view message, const Args&... args) {
    if (!condition) Log(LogLevel::Error, "", message, args...);
}

// For the plugin's log alone, whatever the level. The tag tells whose line it is.
void WriteSnitch(const char* tag, const char* group, LogLevel level, std::string_view message,
                 std::span<const Engine::FormatArg> args);
template <class... Args>
void AddSnitchLog(const char* tag, const char* group, LogLevel level, std::string_view message,
                  const Args&... args) {
    WriteSnitch(tag, group, level, message,
                std::initializer_list<Engine::FormatArg>{Engine::FormatArg(args)...});
}

// Names the failure that is being handled.
void LogCaughtFailure(const char* group);

template <class Action>
void Guard(const char* group, Action&& action) {
    try {
        action();
    } catch (...) {
        LogCaughtFailure(group);
    }
}

}  // namespace Corvane::Platform::Mimeo::LogApi
