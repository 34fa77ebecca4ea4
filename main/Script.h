#pragma once

#include <functional>
#include <string>

namespace Orvex::StandIns {
class PlayedGame;
}

// Does what a player would. False, with the reason in the log, at the first command that can't be done.
bool RunScript(const std::string& commands, Orvex::StandIns::PlayedGame& played,
               const std::function<void(const std::string& file)>& draw);
