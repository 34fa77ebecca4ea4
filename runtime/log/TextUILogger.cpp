/*
 * Shows recent LoggerUtil messages in a label, dropping the oldest once their lines exceed what
 * fits.
 */
#include "runtime/log/TextUILogger.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/ui/Canvas.h"
#include "runtime/log/LoggerUtil.h"

namespace CorvaneLabs::Orvex {

static int LinesIn(std::string_view text) { return int(std::count(text.begin(), text.end(), '\n')) + 1; }

void TextUILogger::OnJoin() { Host().GetOrAdd<Engine::Canvas>().SetOrder(std::numeric_limits<int>::max()); }

void TextUILogger::OnStart() {
    // A height of 250 at text size 10 gives 250 / 12 = 20.8, cut to 20, less one: 19 lines.
    _numLogLines = int(_debugText->Transform().Height() / (_debugText->GetStyle().text.size * 1.2f)) - 1;
    Engine::Log::Info("Logger using " + std::to_string(_numLogLines));
    // Replays buffered messages before it returns, so _numLogLines has to be set by now.
    _listening = LoggerUtil::AddLogEvent([this](std::string_view message) { Log(message); });
}

// The handler captures this, so it must be gone before the component is; a second call passes 0
// and removes nothing.
void TextUILogger::OnDisable() { LoggerUtil::RemoveLogEvent(std::exchange(_listening, 0)); }

void TextUILogger::Log(std::string_view message) {
    Engine::Log::Warning(message);
    _messages.emplace_back(message);
    _numLinesUsed += LinesIn(message);
    // The newest message stays even if it alone is too long.
    while (_numLinesUsed > _numLogLines && _messages.size() > 1) {
        _numLinesUsed -= LinesIn(_messages.front());
        _messages.pop_front();
    }
    std::string text;
    for (const auto& shown : _messages) (text += shown) += '\n';
    _debugText->SetText(std::move(text));
}

}  // namespace CorvaneLabs::Orvex
