#pragma once

#include "engine/core/Scoped.h"

namespace Orvex {

// The tutorial with which the game begins, and what those who have a part in it read of it. It runs as long
// as somebody leads through it.
class IntroTutorial : public Service {
public:
    struct State {
        int VpDisplayOffset = 0;                 // points that the player's faction shows beyond its own
        bool ConstructedSecondBuilding = false;  // nothing opens in the town any more
    };
    // It runs until this is let go of, or until somebody else begins it anew.
    std::shared_ptr<State> Begin() {
        const auto state = std::make_shared<State>();
        _state = state;
        return state;
    }

    bool IsRunning() const { return !_state.expired(); }
    int VpDisplayOffset() const {
        const auto state = _state.lock();
        return state ? state->VpDisplayOffset : 0;
    }
    bool ConstructedSecondBuilding() const {
        const auto state = _state.lock();
        return state && state->ConstructedSecondBuilding;
    }

private:
    std::weak_ptr<State> _state;
};

}  // namespace Orvex
