#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Engine::Log {

// Each more detailed than the one before.
enum class Level { Error, Warning, Info, Verbose };

// Where lines go; standard error unless replaced. Called from any thread.
using Sink = std::function<void(Level, std::string_view)>;
Sink SetSink(Sink sink);
// The most detailed lines that standard error gets; up to warnings at first.
void SetLevel(Level level);

// A line of a channel begins with its name.
void Write(Level level, std::string_view text, std::string_view channel = {});
inline void Error(std::string_view text) { Write(Level::Error, text); }
inline void Warning(std::string_view text) { Write(Level::Warning, text); }
inline void Info(std::string_view text) { Write(Level::Info, text); }

// For use in a catch block: what the failure says, and a line with it in the log.
std::string CaughtText();
void CaughtFailure(std::string_view where);

// Runs the action; a failure becomes a line in the log.
template <class Action>
void Guard(std::string_view where, Action&& action) {
    try {
        action();
    } catch (...) {
        CaughtFailure(where);
    }
}

}  // namespace Engine::Log
