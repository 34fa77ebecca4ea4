#pragma once

#include "engine/core/LogListener.h"
#include "engine/core/Scoped.h"
#include "engine/text/DateTime.h"

namespace Orvex {

// Keeps the last lines of the log, errors longest, so that a player can hand them on.
class LogShareController : public Service {
public:
    static constexpr size_t MaxNumberOfLogs = 50;

    // As JSON.
    void SaveLogToClipboard() const;

private:
    // Threads may still write a line when this ends.
    struct LogInfo {
        void Add(Log::Level level, std::string_view line);

        struct Logs {
            std::string condition;
            Log::Level level;
            DateTime dateTime;
        };
        std::mutex lock;
        std::vector<Logs> logInfoList;
    };
    const std::shared_ptr<LogInfo> _appLogInfo = std::make_shared<LogInfo>();
    const Log::Listener _listener{
        [info = _appLogInfo](Log::Level level, std::string_view line) { info->Add(level, line); }};
};

}  // namespace Orvex
