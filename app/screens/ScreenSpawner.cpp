#include "app/screens/ScreenSpawner.h"

#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/math/FirstOrNull.h"

namespace Orvex {

void ScreenSpawner::OnJoin() { Host().GetOrAdd<Canvas>(); }

void ScreenSpawner::OnCreate() {
    On(&ScreenSpawner::OnOpenScreen);
    On<CloseScreenSignal>([this] { _stale = true; });
    On<ScreenScopeSignal>([this](const ScreenScopeSignal& signal) { _scope = signal.Scope; });
    Ui::In(Scope()).input->BackPressed.Add(*this, &ScreenSpawner::OnBackKey);
    _stale = true;
}

// A closed screen leaves with the next frame, when it is known whether another takes its place.
void ScreenSpawner::OnUpdate() {
    if (_stale) Refresh();
}

void ScreenSpawner::OnOpenScreen(const OpenScreenSignal& signal) {
    std::string_view known = signal.Screen;
    while (!known.empty() && !ScreenEntry::Find(known)) known = ParentScreen(known);
    if (known.empty()) Log::Warning("nobody shows the screen \"" + signal.Screen + "\"");
    _opened.push_back(signal);
    _stale = true;
    Refresh();
}

// Screens that open or close others while they are made are heard by the turn that makes them.
void ScreenSpawner::Refresh() {
    if (std::exchange(_refreshing, true)) return;
    while (_stale && !EndPredecessors()) {
        _stale = false;
        Log::Guard("the screens", [&] { Arrange(); });
        for (const OpenScreenSignal& signal : std::exchange(_opened, {}))
            if (Screen* screen = Find(signal.Screen)) Log::Guard("OnOpen", [&] { screen->Enter(signal); });
    }
    _refreshing = false;
}

// What a screen does at its end must not hit another of its name: that one waits until it is gone.
bool ScreenSpawner::EndPredecessors() {
    const auto history = _history->ScreenHistory();
    bool any = false;
    for (Node* child : Host().Children()) {
        const Screen* screen = child->Get<Screen>();
        if (!screen || Find(screen->Id()) == screen) continue;
        for (std::string_view id : history)
            for (; !id.empty(); id = ParentScreen(id))
                if (id == screen->Id()) child->Destroy(), any = true;
    }
    return any;
}

void ScreenSpawner::Arrange() {
    auto before = std::exchange(_open, {});
    bool covered = false;
    const auto history = _history->ScreenHistory();
    for (size_t i = history.size(); i-- > 0;) {
        bool covers = false;
        for (std::string_view id = history[i]; !id.empty(); id = ParentScreen(id)) {
            const ScreenEntry* entry = ScreenEntry::Find(id);
            if (!entry) continue;
            if (entry->make && !Find(id)) {
                Open* known = FirstOrNull(
                    before, [&](const Open& open) { return open.screen && open.screen->Id() == id; });
                Ref<Screen> screen;
                if (known)
                    screen = std::exchange(known->screen, nullptr);
                else if (covered || !(screen = Make(*entry, id)))
                    continue;
                _open.push_back({screen, covered});
            }
            covers |= !entry->Shows(Behind::Screen);
        }
        covered |= covers;
    }

    bool replaced = false;  // what leaves stays in sight behind what comes
    for (size_t i = _open.size(); i-- > 0;)
        if (!_open[i].covered && _open[i].screen->Appear())
            replaced |= !ScreenEntry::Of(_open[i].screen->Id()).Shows(Behind::Screen) &&
                        _open[i].screen->HidesOthers();
    for (const Open& open : _open)
        if (open.covered) open.screen->Hide(replaced);
    for (const Open& closed : before)
        if (closed.screen) closed.screen->End(replaced);
}

Screen* ScreenSpawner::Find(std::string_view id) const {
    for (const Open& open : _open)
        if (open.screen && open.screen->Id() == id) return open.screen.Get();
    return nullptr;
}

// One that can't be made leaves the history again.
Screen* ScreenSpawner::Make(const ScreenEntry& entry, std::string_view id) {
    Node& node = (_scope ? *_scope : Host()).AddChild(std::string(id));
    node.SetParent(Host());
    try {
        return &entry.make(node);
    } catch (...) {
        Log::CaughtFailure("the screen " + node.Name());
        Fire(CloseScreenSignal{node.Name()});
        node.DestroyNow();
        return nullptr;
    }
}

// Only for a screen that a finger could reach.
void ScreenSpawner::OnBackKey() {
    if (_open.empty() || _open[0].covered || !_open[0].screen) return;
    Screen& screen = *_open[0].screen;
    Graphic* front = Ui::In(Scope()).input->HitTest(screen.Host().AsRect()->WorldArea().Center());
    if (!front || front->Host().GetInParents<Screen>() == &screen) screen.OnBackKey();
}

}  // namespace Orvex
