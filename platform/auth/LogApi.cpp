#include "platform/auth/LogApi.h"

namespace Corvane::Platform::Auth::LogApi {

namespace {
Handler handler;
LogLevel handledLevel = LogLevel::Off;
}  // namespace

void SetHandler(Handler newHandler, LogLevel level) {
    handler = std::move(newHandler);
    handledLevel = level;
}

void Write(LogLevel level, std::string_view message, std::span<const FormatArg> args) {
    if (handler && level <= handledLevel) handler(level, FormatForeign(Culture::Invariant(), message, args));
}

}  // namespace Corvane::Platform::Auth::LogApi
