/*
 * Formats a line and gives it to the client's handler through a main-thread task, and to the
 * plugin's log directly on the calling thread. Level and table are atomics, so Write can drop an
 * unwanted line on any thread before formatting it.
 */
#include "platform/plugin/LogApi.h"

#include "engine/core/TypeName.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo::LogApi {

namespace {

constexpr const char* kSource = "client";

Handler handler;  // main thread only
std::atomic<LogLevel> handledLevel = LogLevel::Off;
std::atomic<const N2NativeBindings*> plugin = nullptr;

}  // namespace

void SetHandler(Handler newHandler, LogLevel level) {
    handler = std::move(newHandler);
    SetLevel(level);
}

// Without a handler the level is Off whatever was asked for, which is why SetHandler stores the
// handler first.
void SetLevel(LogLevel level) { handledLevel = handler ? level : LogLevel::Off; }

void SetPlugin(const N2NativeBindings* table) { plugin = table; }

void Write(LogLevel level, const char* group, std::string_view message,
           std::span<const Engine::FormatArg> args) {
    const bool handled = level <= handledLevel;
    const N2NativeBindings* forward = level <= LogLevel::Info ? plugin.load() : nullptr;
    if (!handled && !forward) return;

    // Each thread keeps the memory of its last line.
    thread_local std::string spare;
    // Taking the string out leaves spare empty, so a Write nested in this one cannot overwrite
    // text.
    std::string text = std::exchange(spare, {});
    text.clear();
    Engine::AppendFormat(text, Engine::Culture::Invariant(), message, args);
    if (handled)
        RunOnMain([level, line = text] {
            // The handler may have been removed since the task was queued.
            if (handler) handler(level, line);
        });
    // Not through the checked call: that would report its failure here again.
    if (forward) forward->N2PluginAddSnitchLog(kSource, group, level, text.c_str());
    spare = std::move(text);
}

void WriteSnitch(const char* tag, const char* group, LogLevel level, std::string_view message,
                 std::span<const Engine::FormatArg> args) {
    const N2NativeBindings* table = plugin.load();
    if (!table) return;
    std::string text;
    Engine::AppendFormat(text, Engine::Culture::Invariant(), message, args);
    table->N2PluginAddSnitchLog(tag, group, level, text.c_str());
}

// Rethrows the current exception to tell its type, so it must be called from a catch block; with
// none being handled, throw ends the program.
void LogCaughtFailure(const char* group) {
    try {
        throw;
    } catch (const std::exception& failure) {
        Log(LogLevel::Error, group, "{0} - {1}", Engine::TypeName(typeid(failure)), failure.what());
    } catch (...) {
        Log(LogLevel::Error, group, "unknown failure");
    }
}

}  // namespace Corvane::Platform::Mimeo::LogApi
