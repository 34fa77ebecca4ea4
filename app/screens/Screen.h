#pragma once

#include "app/screens/ScreenEntry.h"
#include "app/screens/SecondTapGuard.h"
#include "app/screens/TapLimiter.h"
#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// What the player sees under a name. A new one takes a class
//   class DailyRecap : public Screen {
//       Slot<Label> _title{this, "title"};
//       Slot<Button> _claimButton{this, "claimButton"}, _backButton{this, "backButton"};
//       Inject<SeasonApi> _season;
//       void OnCreate() override {
//           OnTap(_claimButton, &DailyRecap::Claim);  // a Task that awaits the server, for instance
//           OnTap(_backButton, &DailyRecap::GoBack);
//       }
//   };
// its row, which tells everybody what belongs to it: what shows behind it, the buttons around it, the music
//   static const ShownBy<DailyRecap> kRow{"DailyRecap", {.behind = Behind::Screen}};
// and, for its looks, content/layouts/progression/DailyRecap.json:
//   {"style": "screen", "column": ["title title", "space", {"row": ["backButton", "claimButton primary"]}]}
// `Open("DailyRecap")` opens it from another screen, `Fire(OpenScreenSignal{"DailyRecap"})` from anywhere. It
// fades in and out, stays hidden as it was while another is open, and is destroyed when it leaves the
// history. Tweens, tasks and subscriptions end with it.
//
// One that is about something, such as a card or a player, is a ScreenFor that; see below.
class Screen : public Component {
public:
    using OpensWith = void;
    const std::string& Id() const { return Host().Name(); }

    // After OnCreate.
    virtual void OnOpen() {}
    // The player is back from another screen. Unless it says otherwise, it opens anew with the same.
    virtual void OnReturn() { OnOpen(); }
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

    // For what can't be taken back, while the screen comes or comes back.
    void KeepFromSecondTap(const Control& button, float mostSeconds = 2);
    // The same for a page that takes the place of another.
    void AwaitSecondTap();

    void Open(ScreenId<> screen) { Fire(OpenScreenSignal{screen, Id()}); }
    template <class T>
    void Open(ScreenId<T> screen, std::type_identity_t<T> what) {
        OpenScreenSignal signal = screen.With(std::move(what));
        signal.PrevScreen = Id();
        Fire(signal);
    }
    void Close() { Fire(CloseScreenSignal{Id()}); }
    void GoBack();

    float _fadeSeconds = 0.25f;

private:
    friend class ScreenSpawner;
    void Enter(const OpenScreenSignal& signal);
    // False if it was there already.
    bool Appear();
    // What lies behind it can't be seen once it is there.
    bool HidesOthers() const;
    // Both fade, unless another hides them: then they stay in sight until that has faded in.
    void Hide(bool replaced);
    void End(bool replaced);
    void Leave(bool replaced, std::function<void()> then);
    void FadeTo(float alpha, std::function<void()> then);

    template <class T>
    friend class ScreenFor;
    std::any _openedWith;
    Inject<TapLimiter> _taps;
    Ref<CanvasGroup> _group;
    std::vector<Ref<SecondTapGuard>> _keptFromSecondTap;
    Tween _fade;
    bool _shown = false, _isOpen = false;
};

// A screen that is about something. Its name says what that is, so that nobody can open it with anything
// else:
//   inline constexpr ScreenId<HexVertIndex> kRemoveBuilding{"SettlementViewUiRemoveBuilding"};
//   class RemoveBuildingView : public ScreenFor<HexVertIndex> {
//       void OnOpen(const HexVertIndex& plot) override;
//   };
//   static const ShownBy<RemoveBuildingView> kRow{kRemoveBuilding};
//   OnTap(_removeButton, [this] { Open(kRemoveBuilding, _plot); });
template <class T>
class ScreenFor : public Screen {
public:
    using OpensWith = T;
    // Opened by its name alone, it gets an empty one.
    virtual void OnOpen(const T& what) = 0;

private:
    void OnOpen() final {
        if (const T* what = std::any_cast<T>(&_openedWith)) return OnOpen(*what);
        if constexpr (std::is_constructible_v<T, const std::string&>)
            if (const auto* text = std::any_cast<std::string>(&_openedWith)) return OnOpen(T(*text));
        OnOpen(T());
    }
};

}  // namespace Orvex
