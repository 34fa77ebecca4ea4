/*
 * Filters, formats and delivers log messages by channel. The shortcuts in Log end in
 * LogService::LogMessage, which asks whether the level is enabled, builds the text only if it is,
 * and passes it to the registered streams. Assert reports through Log::Error on the default
 * channel, so the limit there decides whether a failed assertion is seen.
 */
#pragma once

#include <memory>

#include "engine/text/Format.h"

namespace Corvane::Platform::Debugging {

// A larger value is more detailed.
NAMED_ENUM(LogLevel, int32_t, Off, Fatal, Error, Warning, Info, Verbose, Trace)

// Where accepted messages go. Called from any thread.
struct ILogStream {
    virtual ~ILogStream() = default;
    // Several threads may be in here at once, since LogToStreams holds no lock during the call, so
    // an implementation guards its own state. The views may point at temporaries of the caller;
    // copy what has to outlast the call.
    virtual void LogMessage(std::string_view channel, LogLevel level, std::string_view message) = 0;
};

// The streams and how detailed each channel may be; the empty channel is the default one. Everything here and
// in Log may be called from any thread.
struct LogService {
    static LogLevel MaxLogLevel();
    static void SetMaxLogLevel(LogLevel maxLogLevel);
    static void SetMaxLogLevelForChannel(std::string_view channel, LogLevel maxLogLevel);
    // Shares ownership of the stream from here on; there is no call to take it out again. The
    // pointer must not be null, as it is dereferenced for the announcement.
    static void RegisterLogStream(std::shared_ptr<ILogStream> logger);

    // False while no stream is registered.
    static bool IsLevelEnabled(std::string_view channel, LogLevel level);
    static bool IsLevelEnabled(LogLevel level) { return IsLevelEnabled({}, level); }

    // A refused message is not formatted.
    template <class... Args>
    static void LogMessage(std::string_view channel, LogLevel level, std::string_view message,
                           const Args&... args) {
        // Checked before Compose, so a refused message costs a lock and a lookup but no conversion
        // of its arguments.
        if (!IsLevelEnabled(channel, level)) return;
        // Without arguments the text is delivered untouched, so "plain {0}" keeps its braces.
        if constexpr (sizeof...(args) == 0)
            LogToStreams(channel, level, message);
        else
            LogToStreams(channel, level, Compose(message, {Engine::FormatArg(args)...}));
    }
    // Makes no level check of its own; LogMessage has done it by then.
    static void LogToStreams(std::string_view channel, LogLevel level, std::string_view message);

private:
    static std::string Compose(std::string_view message, std::initializer_list<Engine::FormatArg> args);
};

struct Log {
    template <class... Args>
    static void LogToChannel(std::string_view channel, LogLevel level, std::string_view message,
                             const Args&... args) {
        LogService::LogMessage(channel, level, message, args...);
    }
    template <class... Args>
    static void Verbose(std::string_view message, const Args&... args) {
        LogToChannel({}, LogLevel::Verbose, message, args...);
    }
    template <class... Args>
    static void Info(std::string_view message, const Args&... args) {
        LogToChannel({}, LogLevel::Info, message, args...);
    }
    template <class... Args>
    static void Warn(std::string_view message, const Args&... args) {
        LogToChannel({}, LogLevel::Warning, message, args...);
    }
    template <class... Args>
    static void Error(std::string_view message, const Args&... args) {
        LogToChannel({}, LogLevel::Error, message, args...);
    }
    template <class... Args>
    static void VerboseToChannel(std::string_view channel, std::string_view message, const Args&... args) {
        LogToChannel(channel, LogLevel::Verbose, message, args...);
    }
    template <class... Args>
    static void InfoToChannel(std::string_view channel, std::string_view message, const Args&... args) {
        LogToChannel(channel, LogLevel::Info, message, args...);
    }
    template <class... Args>
    static void WarnToChannel(std::string_view channel, std::string_view message, const Args&... args) {
        LogToChannel(channel, LogLevel::Warning, message, args...);
    }
    template <class... Args>
    static void ErrorToChannel(std::string_view channel, std::string_view message, const Args&... args) {
        LogToChannel(channel, LogLevel::Error, message, args...);
    }
    template <class... Args>
    static void FatalToChannel(std::string_view channel, std::string_view message, const Args&... args) {
        LogToChannel(channel, LogLevel::Fatal, message, args...);
    }

    static bool IsVerboseEnabled(std::string_view channel) {
        return LogService::IsLevelEnabled(channel, LogLevel::Verbose);
    }
    static bool IsErrorEnabled() { return LogService::IsLevelEnabled(LogLevel::Error); }
};

// Failed assertions are error lines; the caller goes on.
struct Assert {
    template <class... Args>
    static void That(bool condition, const Args&... messageAndValues) {
        // The number of arguments picks the overload: none gives the bare line, a single string is
        // taken literally, and more are formatted. The caller evaluates them even when the
        // condition holds.
        if (!condition) Fail(messageAndValues...);
    }
    template <class T>
    static void IsNotNull(const T& value) {
        That(value != nullptr, "Expected given value to be non-null");
    }
    static void Fail();
    static void Fail(std::string_view message);
    template <class... Args>
    static void Fail(std::string_view message, const Args&... values) {
        // Saves the formatting when errors are off. The finished text goes to the one-argument
        // overload: "value {0}" with 7 arrives there as "value 7".
        if (Log::IsErrorEnabled())
            Fail(Engine::FormatForeign(
                Engine::Culture::Invariant(), message,
                std::initializer_list<Engine::FormatArg>{Engine::FormatArg(values)...}));
    }
};

}  // namespace Corvane::Platform::Debugging
