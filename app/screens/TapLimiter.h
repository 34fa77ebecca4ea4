#pragma once

#include "engine/core/Scoped.h"

namespace Orvex {

// The gate that keeps one tap from being followed by another too soon: `if (!_taps->TakeTap()) return;`
class TapLimiter : public Service {
public:
    enum class LimitMode {
        All,                    // freezes the whole UI
        Responders,             // click limiters switch their controls off
        RespondersExceptSender  // all but the one that closed the gate
    };
    struct TapReadyUpdated {
        bool Enabled;
        const Owner* Sender = nullptr;
    };

    double NextTapTime = 0;  // game clock
    bool IsTapReady() const;
    // False while the gate is closed; else closes it for that long.
    bool TakeTap(float delay = 0.25f);

    void DelayNextTap(float delay, LimitMode mode = LimitMode::All, const Owner* sender = nullptr);
    // Until any screen opens. Should none come, the gate opens again with the end of `sender`, and in any
    // case after ten seconds.
    void DelayUntilScreenOpen(LimitMode mode, const Owner& sender);

    void OnCreate() override;
    void OnUpdate() override;

private:
    void StopWaiting();

    Ref<const Owner> _waitsFor;
    std::optional<double> _waitsUntil;  // real time
    bool _open = false, _frozen = false;
};

}  // namespace Orvex
