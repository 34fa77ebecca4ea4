#pragma once

#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"

namespace Orvex {

// Screens that open from now on may inject all that components on that node may, as long as it is there.
struct ScreenScopeSignal {
    Ref<Node> Scope;
};

// Makes, shows and closes the screens of its scene as the history of screens says. An id that nobody shows
// leaves the player where he is.
class ScreenSpawner : public Component {
public:
    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Open {
        Ref<Screen> screen;
        bool covered;
    };
    void OnOpenScreen(const OpenScreenSignal& signal);
    void OnBackKey();
    void Refresh();
    bool EndPredecessors();
    void Arrange();
    Screen* Find(std::string_view id) const;
    Screen* Make(const ScreenEntry& entry, std::string_view id);

    Inject<ScreenHistoryManager> _history;
    Ref<Node> _scope;
    std::vector<Open> _open;                // the newest first
    std::vector<OpenScreenSignal> _opened;  // not yet told to their screens
    bool _stale = false, _refreshing = false;
};

}  // namespace Orvex
