#pragma once

#include "app/screens/ScreenSignals.h"
#include "app/screens/TapLimiter.h"
#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// What the player sees under a screen id. A new one takes a class
//   class DailyRecap : public Screen {
//       Slot<Label> _title{this, "title"};
//       Slot<Button> _claimButton{this, "claimButton"}, _backButton{this, "backButton"};
//       Inject<SeasonApi> _season;
//       void OnCreate() override {
//           OnTap(_claimButton, &DailyRecap::Claim);  // a Task that awaits the server, for instance
//           OnTap(_backButton, &DailyRecap::GoBack);
//       }
//   };
//   static const ShownBy<DailyRecap> kDailyRecap{"DailyRecap"};
// and, for its looks, content/layouts/progression/DailyRecap.json:
//   {"style": "screen", "column": ["title title", "space", {"row": ["backButton", "claimButton primary"]}]}
// `Fire(OpenScreenSignal{"DailyRecap"})` opens it. It fades in and out, stays hidden as it was while another
// is open, and is destroyed when it leaves the history. Tweens, tasks and subscriptions end with it.
class Screen : public Component {
public:
    const std::string& Id() const { return Host().Name(); }

    // Whenever it is opened, also by going back to it; after OnCreate.
    virtual void OnOpen(const OpenScreenSignal&) {}
    // The back key, while nothing lies in front.
    virtual void OnBackKey() { GoBack(); }

    void OnJoin() override;

protected:
    // Runs a member function, or anything callable, when the button (or whatever else has `Clicked`) is
    // tapped: not twice in quick succession, and not before the Task of the last tap has ended.
    template <class Part, class Action>
    requires std::invocable<Action&>
    void OnTap(Slot<Part>& part, Action action) {
        part->Clicked.Add(*this, [this, action, running = std::make_shared<Task<>>()]() mutable {
            if (running->Running() || !_taps->TakeTap()) return;
            if constexpr (std::is_same_v<std::invoke_result_t<Action&>, Task<>>)
                *running = action();
            else
                action();
        });
    }
    template <class Part, class S, class Result>
    void OnTap(Slot<Part>& part, Result (S::*action)()) {
        OnTap(part, [self = static_cast<S*>(this), action] { return (self->*action)(); });
    }

    void OpenScreen(std::string id) { Fire(OpenScreenSignal{std::move(id), Id()}); }
    void Close() { Fire(CloseScreenSignal{Id()}); }
    void GoBack() { Fire(GoBackScreenSignal{Id()}); }

    float _fadeSeconds = 0.25f;

private:
    friend class ScreenSpawner;
    // False if it was there already.
    bool Appear();
    // What lies behind it can't be seen once it is there.
    bool HidesOthers() const;
    // Both fade, unless another hides them: then they stay in sight until that has faded in.
    void Hide(bool replaced);
    void End(bool replaced);
    void Leave(bool replaced, std::function<void()> then);
    void FadeTo(float alpha, std::function<void()> then);

    Inject<TapLimiter> _taps;
    Ref<CanvasGroup> _group;
    Tween _fade;
    bool _shown = false;
};

// A line for each screen id, beside the class that shows it: `static const ShownBy<Settings>
// kSettings{"Settings"};`. A feature that makes its screen in its own way says `ShownBy<>`.
class ScreenEntry {
public:
    enum Below { Covered, Visible };  // the screen from which it was opened

    using Make = Screen& (*)(Node&);
    ScreenEntry(const char* id, Make make, Below below);
    static const ScreenEntry* Find(std::string_view id);

    const Make make;
    const Below below;
};

template <class T = void>
struct ShownBy : ScreenEntry {
    explicit ShownBy(const char* id, Below below = Covered)
        : ScreenEntry(
              id, [](Node& node) -> Screen& { return node.Add<T>(); }, below) {}
};
template <>
struct ShownBy<void> : ScreenEntry {
    explicit ShownBy(const char* id, Below below = Covered) : ScreenEntry(id, nullptr, below) {}
};

}  // namespace Orvex
