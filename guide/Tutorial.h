#pragma once

#include "engine/core/Scoped.h"

namespace Orvex {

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
        if (--_running == 0) _owner.Fire(FreezePlayerMovement{false});
    }
    static bool IsRunning() { return _running > 0; }

private:
    Scoped& _owner;
    static inline int _running = 0;
};

}  // namespace Orvex
