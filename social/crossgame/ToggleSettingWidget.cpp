/*
 * Holds a switch at its old value while the save runs, and moves it only if that succeeds.
 */
#include "social/crossgame/ToggleSettingWidget.h"

namespace Orvex {

void ToggleSettingWidget::SetUp(bool isOn, Save save) {
    SetOnWithoutNotify(isOn);
    _save = std::move(save);
}

Task<> ToggleSettingWidget::Try(bool on) {
    if (!_save) co_return;
    // The tap has already moved it, so it goes back, silently, or Try would start again.
    SetOnWithoutNotify(!on);
    SetInteractable(false);
    const bool isSaved = co_await _save(on);
    if (isSaved) SetOnWithoutNotify(on);
    SetInteractable(true);
}

}  // namespace Orvex
