#pragma once

#include "app/screens/TapLimiter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"

namespace Orvex {

// A tap on one of its controls closes the TapLimiter; while that is closed, by whomever, the controls are
// off. For controls whose handlers don't ask the TapLimiter themselves.
class ClickLimiter : public Component {
public:
    enum class DisableMode {
        Interactable,  // looks switched off
        Enable         // looks as always
    };
    using LimitMode = TapLimiter::LimitMode;
    ClickLimiter(DisableMode mode, LimitMode limitMode) : Mode(mode), Limit(limitMode) {}

    DisableMode Mode;
    LimitMode Limit;
    float restoreDelay = 0.25f;

protected:
    void Take(Control& control);
    void OnUsed();

private:
    void OnTapReadyUpdated(const TapLimiter::TapReadyUpdated& signal);
    void Allow(bool allowed);

    Inject<TapLimiter> _taps;
    std::vector<Ref<CanvasGroup>> _gates;  // so that what the screen says of its controls holds
};

// The button on its node, or else the first below.
struct ButtonClickLimiter : ClickLimiter {
    ButtonClickLimiter() : ClickLimiter(DisableMode::Enable, LimitMode::Responders) {}
    void OnCreate() override;
};

// All buttons on its node and below. Those with a limiter of their own don't close the gate through this one.
struct ButtonClickLimiterGroup : ClickLimiter {
    ButtonClickLimiterGroup() : ClickLimiter(DisableMode::Interactable, LimitMode::All) {}
    void OnCreate() override;
};

struct ToggleClickLimiter : ClickLimiter {
    ToggleClickLimiter() : ClickLimiter(DisableMode::Enable, LimitMode::All) {}
    void OnCreate() override;
};

}  // namespace Orvex
