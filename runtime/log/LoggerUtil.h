#pragma once

#include <functional>
#include <string_view>

namespace CorvaneLabs::Orvex {

// Hands messages to whoever listens and keeps the last ones while nobody does.
struct LoggerUtil {
    static constexpr size_t MAX_BUFFER_SIZE = 100;
    using Handler = std::function<void(std::string_view)>;

    static void Log(std::string_view message);

    // The new handler gets at once what nobody has heard yet. Returns what RemoveLogEvent takes.
    static uint64_t AddLogEvent(Handler handler);
    static void RemoveLogEvent(uint64_t id);
};

}  // namespace CorvaneLabs::Orvex
