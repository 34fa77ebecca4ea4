#pragma once

#include "engine/core/Scoped.h"

namespace Orvex {

enum class TutorialState : int32_t;

struct FreezePlayerMovement {
    bool FreezeMovement;
};

// While one runs, the player stands still, nothing in the world can be tapped, and hints rest.
class Tutorial {
public:
    explicit Tutorial(Scoped& owner) : _owner(owner) {
        ++_running;
        _owner.Fire(FreezePlayerMovement{true});
    }
    Tutorial(const Tutorial&) = delete;
    ~Tutorial() {
        if (--_running > 0) return;
        _state.reset();
        _owner.Fire(FreezePlayerMovement{false});
    }
    static bool IsRunning() { return _running > 0; }

    // Where a lesson stands, for the log and for tests: `Tutorial::At(TutorialState::IntroV2WendraIntro);`
    static void At(TutorialState state);
    static std::optional<TutorialState> CurrentState() { return _state; }

private:
    Scoped& _owner;
    static inline int _running = 0;
    static inline std::optional<TutorialState> _state;
};

}  // namespace Orvex
