#pragma once

#include <functional>

#include "engine/core/Owner.h"
#include "engine/text/Format.h"
#include "platform/plugin/N2Api.h"

// What sign-in has to say. Nobody hears it unless a handler is set. Accounts, passwords and tokens have no
// place in it. Main thread.
namespace Corvane::Platform::Auth::LogApi {

using Mimeo::LogLevel;
using Handler = std::function<void(LogLevel, const std::string&)>;

void SetHandler(Handler handler, LogLevel level = LogLevel::Info);
void Write(LogLevel level, std::string_view message, std::span<const FormatArg> args);

template <class... Args>
void Info(std::string_view message, const Args&... args) {
    Write(LogLevel::Info, message, std::initializer_list<FormatArg>{FormatArg(args)...});
}
template <class... Args>
void Warn(std::string_view message, const Args&... args) {
    Write(LogLevel::Warning, message, std::initializer_list<FormatArg>{FormatArg(args)...});
}
template <class... Args>
void Error(std::string_view message, const Args&... args) {
    Write(LogLevel::Error, message, std::initializer_list<FormatArg>{FormatArg(args)...});
}

}  // namespace Corvane::Platform::Auth::LogApi
