#pragma once

#include <deque>

#include "engine/ui/Graphic.h"

namespace CorvaneLabs::Orvex {

// Shows the last messages of LoggerUtil over the whole screen, for development.
class TextUILogger : public Engine::Component {
public:
    void OnJoin() override;
    void OnStart() override;
    void OnDisable() override;
    void Log(std::string_view message);

private:
    Engine::Slot<Engine::Label> _debugText{this, "debugText"};
    std::deque<std::string> _messages;
    int _numLogLines = 0, _numLinesUsed = 0;
    uint64_t _listening = 0;
};

}  // namespace CorvaneLabs::Orvex
