/*
 * Ties nodes to the current screen by switching them on or off as screen signals arrive, and lets
 * a button send such signals. Since the nodes switch themselves off, their handlers must keep
 * hearing signals while inactive.
 */
#include "app/screens/OpenScreenOnSignal.h"

#include "engine/core/Node.h"
#include "engine/ui/Control.h"

namespace Orvex {

void OpenScreenOnSignals::OnCreate() {
    On(&OpenScreenOnSignals::OnOpenScreen);
    On(&OpenScreenOnSignals::OnCloseScreen);
}
// Catches up with a screen that was opened before this node listened.
void OpenScreenOnSignals::OnStart() { ShowFor(_history->CurrentScreenId()); }

void OpenScreenOnSignals::ShowFor(std::string_view opened) {
    if (opened.empty()) return;
    bool named = std::any_of(ScreenIds.begin(), ScreenIds.end(),
                             [&](const std::string& id) { return opened.find(id) != opened.npos; });
    size_t slash = opened.rfind('/');
    // A path must also have a fitting parent. With only "Item" listed, "Shop/Item" is named, but
    // its parent "Shop" isn't listed, so the node hides.
    Host().SetActive(named && (slash == opened.npos || HasParent(opened.substr(0, slash))));
}
void OpenScreenOnSignals::OnCloseScreen(const CloseScreenSignal& signal) {
    if (std::count(ScreenIds.begin(), ScreenIds.end(), signal.Screen)) Host().SetActive(false);
}

bool OpenScreenOnSignals::HasParent(std::string_view path) const {
    return std::count(ScreenIds.begin(), ScreenIds.end(), path);
}
bool OpenScreenOnSignal::HasParent(std::string_view path) const {
    // Looser than the list check: with "Shop/Item" as first id, the parent "Shop" is found inside
    // it and the node shows.
    return !ScreenIds.empty() && ScreenIds[0].find(path) != std::string::npos;
}

void CloseScreenOnSignal::OnCreate() {
    auto show = [this](bool shown) {
        return [this, shown](const auto& signal) {
            // Ids must match exactly here, unlike the partial match in ShowFor.
            if (signal.Screen == ScreenId) Host().SetActive(shown);
        };
    };
    On<OpenScreenSignal>(show(false));
    On<GoBackScreenSignal>(show(true));
    On<CloseScreenSignal>(show(true));
}

void EmitScreenSignalButton::OnEnable() {
    Host().GetOrAdd<Button>().Clicked.Add(*this, &EmitScreenSignalButton::OnPress);
}
void EmitScreenSignalButton::OnPress() {
    if (Action == ToggleType::Open) Fire(OpenScreenSignal{ScreenId});
    if (Action == ToggleType::Close) Fire(CloseScreenSignal{ScreenId});
    if (Action == ToggleType::GoBack) Fire(GoBackScreenSignal{ScreenId});
}

}  // namespace Orvex
