#pragma once

#include "app/screens/TapLimiter.h"
#include "engine/core/FrameLoop.h"
#include "engine/ui/Control.h"

namespace Orvex {

// Until one of these is tapped; tells which: `const Button* answer = co_await Tapped(*this, *_yes, *_no);`
template <class... Buttons>
Task<Button*> Tapped(Scoped& asker, Buttons&... buttons) {
    Button* tapped = nullptr;
    Owner listening;
    TapLimiter& taps = asker.Scope().Get<TapLimiter>();
    for (Button* button : std::initializer_list<Button*>{&buttons...})
        button->Clicked.Add(listening, [&tapped, &taps, button] {
            if (!tapped && taps.TakeTap()) tapped = button;
        });
    co_await Until([&tapped] { return tapped != nullptr; });
    listening.EndOwned();
    co_return tapped;
}

}  // namespace Orvex
