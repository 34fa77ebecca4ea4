/*
 * Stores log lines as they are written and puts them on the clipboard as JSON when asked. Both
 * sides take the same lock, because lines may come from other threads. When the list is full, the
 * least serious lines make room first.
 */
#include "app/support/LogShareController.h"

#include <nlohmann/json.hpp>

#include "engine/device/Device.h"
#include "engine/text/Format.h"

namespace Orvex {

void LogShareController::LogInfo::Add(Log::Level level, std::string_view line) {
    const auto oldest = [this](auto test) { return std::ranges::find_if(logInfoList, test, &Logs::level); };
    std::scoped_lock hold(lock);
    // Checked before the new line goes in, so a full list holds 51 lines: at 51 one is dropped and
    // one added.
    if (logInfoList.size() > MaxNumberOfLogs) {
        // Levels above Warning are the less serious ones and go first, then warnings. With only
        // errors left, the oldest line goes.
        auto dropped = oldest([](Log::Level known) { return known > Log::Level::Warning; });
        if (dropped == logInfoList.end())
            dropped = oldest([](Log::Level known) { return known == Log::Level::Warning; });
        logInfoList.erase(dropped == logInfoList.end() ? logInfoList.begin() : dropped);
    }
    logInfoList.push_back({std::string(line), level, DateTime::Now()});
}

void LogShareController::SaveLogToClipboard() const {
    static constexpr int kTypes[] = {0, 2, 3, 3};  // an error, a warning, and all else
    auto lines = nlohmann::ordered_json::array();
    // Held to the end of the method. The mutex is not recursive, so a line logged on this thread
    // meanwhile would wait for itself.
    std::scoped_lock hold(_appLogInfo->lock);
    for (const auto& line : _appLogInfo->logInfoList)
        lines.push_back(
            {{"condition", line.condition},
             {"stackTrace", ""},
             {"type", kTypes[int(line.level)]},
             {"dateTime", Format(Culture::Invariant(), "{0:yyyy-MM-ddTHH:mm:sszzz}", line.dateTime)}});
    const nlohmann::ordered_json all{{"logInfoList", std::move(lines)}};
    // The replace handler swaps broken UTF-8 in a line for a substitute character, where the
    // default would throw.
    Scope().Get<Device>().SetClipboard(all.dump(4, ' ', false, nlohmann::json::error_handler_t::replace));
}

}  // namespace Orvex
