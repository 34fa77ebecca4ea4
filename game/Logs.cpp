/*
 * Funnels two sources of log lines into Log::Write: a stream registered with the platform's log
 * service, and a handler for the sign-in package. Both pass their level through LevelOf first.
 */
#include "game/Logs.h"

#include "engine/core/Log.h"
#include "platform/auth/LogApi.h"
#include "runtime/log/Log.h"

namespace Orvex {

namespace Debugging = Corvane::Platform::Debugging;

// The packages count alike, from Off and Fatal to Trace.
static Log::Level LevelOf(int level) {
    // Shifts so that Error meets Error, then clamps: Off and Fatal end as Error, and Trace as
    // Verbose.
    return Log::Level(std::clamp(level - int(Debugging::LogLevel::Error), int(Log::Level::Error),
                                 int(Log::Level::Verbose)));
}

namespace {
struct GameLogStream : Debugging::ILogStream {
    void LogMessage(std::string_view channel, Debugging::LogLevel level, std::string_view message) override {
        Log::Write(LevelOf(int(level)), message, channel);
    }
};
}  // namespace

void ConnectLogs() {
    static std::once_flag once;  // streams stay
    std::call_once(once, [] { Debugging::LogService::RegisterLogStream(std::make_shared<GameLogStream>()); });
    // Set on each call, unlike the stream, of which a second would double lines.
    Corvane::Platform::Auth::LogApi::SetHandler(
        [](auto level, const std::string& message) { Log::Write(LevelOf(int(level)), message, "sign-in"); });
}

}  // namespace Orvex
