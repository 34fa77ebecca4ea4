#pragma once

#include <functional>
#include <string>

namespace Orvex::StandIns {
class PlayedGame;
}

// Who shows others what is played.
struct ScriptCamera {
    std::function<void(const std::string& file)> picture;
    std::function<void(const std::string& file, const std::function<void()>& play)> film;
};

// A line for each command.
std::string ScriptHelp();

// Does what a player would. False, with the reason in the log, at the first command that can't be done.
bool RunScript(const std::string& commands, Orvex::StandIns::PlayedGame& played, const ScriptCamera& camera);
