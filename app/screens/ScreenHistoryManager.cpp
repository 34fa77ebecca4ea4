/*
 * Keeps a stack of screen ids, the newest at the back, which only the signal handlers change. The
 * public methods fire signals instead of editing it, so that other listeners follow, and count on
 * the handlers here having run when Fire returns.
 */
#include "app/screens/ScreenHistoryManager.h"

#include "engine/core/FrameLoop.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

void ScreenHistoryManager::OnCreate() {
    On(&ScreenHistoryManager::OnOpenScreen);
    On(&ScreenHistoryManager::OnCloseScreen);
    On<GoBackScreenSignal>(&ScreenHistoryManager::OnGoBack);
    On(&ScreenHistoryManager::OnInsertScreen);
}

void ScreenHistoryManager::OnOpenScreen(const OpenScreenSignal& signal) {
    if (signal.CloseCurrentScreen && !_history.empty() && _history.back() != kWorldView)
        Fire(CloseScreenSignal{CurrentScreenId()});
    // Only the newest entry is compared: a screen that is open further down is added a second
    // time.
    if (!_history.empty() && _history.back() == signal.Screen) return;
    double now = Loop().clock.realTime;
    if (_telemetry)
        _telemetry->Record<ScreenTelemetryProto>([&](auto& event) {
            event.set_open_screen_id(signal.Screen);
            event.set_prev_screen_id(signal.PrevScreen.empty() ? CurrentScreenId() : signal.PrevScreen);
            event.set_card_id(signal.CardId);
            event.set_iap_sku_id(signal.IapSkuId);
            // Openings at 12.0 and 14.5 seconds give 2500 for the second; the very first gives 0.
            event.set_milliseconds_on_screen(std::llround((now - _lastChange.value_or(now)) * 1000));
        });
    _lastChange = now;
    _history.push_back(signal.Screen);
}

// Part of an id is enough: "DiceTossGame" also closes "DiceTossGame/Instructions".
void ScreenHistoryManager::OnCloseScreen(const CloseScreenSignal& signal) {
    auto newest = std::find_if(_history.rbegin(), _history.rend(), [&](const std::string& id) {
        return id.find(signal.Screen) != std::string::npos;
    });
    // The base of a reverse iterator lies one past its element, hence the next; just the newest
    // match goes.
    if (newest != _history.rend()) _history.erase(std::next(newest).base());
}

void ScreenHistoryManager::OnGoBack() {
    if (_history.size() < 2) return;
    std::string left = CurrentScreenId();
    Fire(CloseScreenSignal{left});
    // This screen is already the newest, so OnOpenScreen adds and records nothing; the signal is
    // for other listeners.
    if (!_history.empty()) Fire(OpenScreenSignal{.Screen = CurrentScreenId(), .PrevScreen = left});
}

void ScreenHistoryManager::GoBackFrom(const std::string& screen) {
    const auto isOfScreen = [&](const std::string& id) {
        // The slash keeps "GameShop" from counting as a page of "Game".
        return id == screen || id.starts_with(screen + "/");
    };
    if (isOfScreen(CurrentScreenId()))
        Fire(GoBackScreenSignal{screen});
    else if (std::ranges::any_of(_history, isOfScreen))
        Fire(CloseScreenSignal{screen});
}

bool ScreenHistoryManager::BringToFront(const std::string& screen) {
    // For a screen that isn't open, the loop below would empty the history and never end.
    if (!IsOpen(screen)) return false;
    while (CurrentScreenId() != screen) Fire(CloseScreenSignal{CurrentScreenId()});
    return true;
}

void ScreenHistoryManager::OnInsertScreen(const InsertScreenSignal& signal) {
    auto before = std::find(_history.rbegin(), _history.rend(), signal.PrevScreen);
    // Lands right after the newest PrevScreen; if that isn't found, only an empty history takes
    // the screen.
    if (before != _history.rend() || _history.empty()) _history.insert(before.base(), signal.Screen);
}

}  // namespace Orvex
