/*
 * Keeps the process-wide log streams and level limits behind one mutex, and does the level check,
 * the formatting and the delivery that the header's templates ask for. IsLevelEnabled and
 * LogToStreams lock separately, so a limit may change between the check and the delivery. The
 * mutex isn't recursive and logging takes it, so the setters and RegisterLogStream log outside
 * their locked blocks, and streams run unlocked too.
 */
#include "runtime/log/Log.h"

#include "engine/core/TypeName.h"

namespace Corvane::Platform::Debugging {

namespace {

using Streams = std::vector<std::shared_ptr<ILogStream>>;

struct State {
    std::mutex Lock;
    std::shared_ptr<const Streams> Registered = std::make_shared<Streams>();  // replaced, never changed
    std::map<std::string, LogLevel, std::less<>> ChannelLevels;
    LogLevel DefaultLevel = LogLevel::Verbose;
};

State& Shared() {
    static State& state = *new State;  // outlives everybody who logs at exit
    return state;
}

}  // namespace

LogLevel LogService::MaxLogLevel() {
    std::scoped_lock hold(Shared().Lock);
    return Shared().DefaultLevel;
}

void LogService::SetMaxLogLevel(LogLevel maxLogLevel) {
    LogLevel old;
    {
        std::scoped_lock hold(Shared().Lock);
        old = std::exchange(Shared().DefaultLevel, maxLogLevel);
    }
    // Logged after the change, so the new limit decides: going from Verbose to Warning leaves no
    // line, going back does.
    if (old != maxLogLevel)
        Log::Verbose("[Log] Changed default max log level from '{0}' to '{1}'", old, maxLogLevel);
}

void LogService::SetMaxLogLevelForChannel(std::string_view channel, LogLevel maxLogLevel) {
    if (channel.empty()) Assert::Fail("Use LogService.MaxLogLevel to set the default channel max log level");
    std::optional<LogLevel> old;
    {
        std::scoped_lock hold(Shared().Lock);
        // An existing entry is left alone by try_emplace, so its old level can still be read when
        // it is swapped below.
        auto [entry, added] = Shared().ChannelLevels.try_emplace(std::string(channel), maxLogLevel);
        if (!added) old = std::exchange(entry->second, maxLogLevel);
    }
    if (old)
        Log::Verbose("[Log] Changed max log level for channel '{0}' from '{1}' to '{2}'", channel, *old,
                     maxLogLevel);
    else
        Log::Verbose("[Log] Set max log level for channel '{0}' to '{1}'", channel, maxLogLevel);
}

void LogService::RegisterLogStream(std::shared_ptr<ILogStream> logger) {
    const ILogStream& stream = *logger;
    // Goes out before the stream joins, so a newly added stream doesn't receive its own
    // announcement.
    Log::Verbose("[Log] Added log stream '{0}'", Engine::ShortTypeName(typeid(stream)));
    std::scoped_lock hold(Shared().Lock);
    // Works on a copy, because a LogToStreams call may still be walking the old list without the
    // lock.
    auto streams = std::make_shared<Streams>(*Shared().Registered);
    streams->push_back(std::move(logger));
    Shared().Registered = std::move(streams);
}

bool LogService::IsLevelEnabled(std::string_view channel, LogLevel level) {
    State& state = Shared();
    std::scoped_lock hold(state.Lock);
    if (state.Registered->empty()) return false;
    const auto entry = state.ChannelLevels.find(channel);
    // With the limit at Warning, Error passes and Info is refused.
    return (entry != state.ChannelLevels.end() ? entry->second : state.DefaultLevel) >= level;
}

void LogService::LogToStreams(std::string_view channel, LogLevel level, std::string_view message) {
    std::shared_ptr<const Streams> streams;
    {
        std::scoped_lock hold(Shared().Lock);
        streams = Shared().Registered;
    }
    for (const auto& stream : *streams) stream->LogMessage(channel, level, message);
}

std::string LogService::Compose(std::string_view message, std::initializer_list<Engine::FormatArg> args) {
    return Engine::FormatForeign(Engine::Culture::Invariant(), message, args);
}

static constexpr std::string_view kAdvice =
    "\nYou might consider changing to use the debug versions of the corvane platform libraries for more "
    "context on this error";

void Assert::Fail() { Log::Error("Assert hit!{0}", kAdvice); }

// The message is an argument and not part of the pattern, so braces in it can't disturb {0} and
// {1}.
void Assert::Fail(std::string_view message) { Log::Error("Assert hit!  Details: {0}{1}", message, kAdvice); }

}  // namespace Corvane::Platform::Debugging
