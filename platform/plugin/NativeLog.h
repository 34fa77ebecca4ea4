#pragma once

#include <functional>

#include "engine/core/Scoped.h"
#include "runtime/log/Log.h"

namespace Corvane::Platform::NativeUtil {

// The log of the operating system's side, where a level goes by its name in capitals.
class IPlatformLogHandler {
public:
    using Receiver =
        std::function<void(std::string_view channel, std::string_view level, std::string_view message)>;

    virtual ~IPlatformLogHandler() = default;
    // The receiver may be called from any thread.
    virtual void Start(Receiver receiver) = 0;
    virtual void SetDefaultMaxLogLevel(std::string_view level) = 0;
    virtual void SetChannelMaxLogLevel(std::string_view channel, std::string_view level) = 0;
};

// Brings the lines of the operating system's side into the log, from the first use on, and tells it how
// detailed they may be.
class NativeLog : public Engine::Service {
public:
    void SetDefaultMaxLogLevel(Debugging::LogLevel level);
    void SetChannelMaxLogLevel(std::string_view channel, Debugging::LogLevel level);

private:
    void OnCreate() override;

    Engine::Inject<IPlatformLogHandler> _handler;
};

}  // namespace Corvane::Platform::NativeUtil
