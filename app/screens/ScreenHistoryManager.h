#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Scoped.h"

namespace Orvex {

class OrvexTelemetry;

// Knows the open screens, in the order in which they were opened. Shows and hides nothing itself. Make it
// before whatever else hears the signals of screens.
class ScreenHistoryManager : public Service {
public:
    // Empty when none is open.
    std::string CurrentScreenId() const { return _history.empty() ? "" : _history.back(); }
    std::vector<std::string> ScreenHistory() const { return _history; }  // the oldest first
    // Perhaps behind others.
    bool IsOpen(std::string_view screen) const { return std::ranges::count(_history, screen); }

    // Goes back from this screen or from one of its pages ("Name/..."). If another lies in front, that stays,
    // and the screen is closed behind it.
    void GoBackFrom(const std::string& screen);
    // Closes all that was opened since. False if the screen isn't open.
    bool BringToFront(const std::string& screen);

    void OnCreate() override;

private:
    void OnOpenScreen(const OpenScreenSignal& signal);
    void OnCloseScreen(const CloseScreenSignal& signal);
    void OnGoBack();
    void OnInsertScreen(const InsertScreenSignal& signal);

    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    std::vector<std::string> _history;
    std::optional<double> _lastChange;  // real time
};

}  // namespace Orvex
