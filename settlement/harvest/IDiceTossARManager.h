#pragma once

#include "engine/core/Task.h"

namespace Orvex {

class DiceTray;

// Throws the dice of a settlement onto the real ground in front of the player instead of onto its board.
class IDiceTossARManager {
public:
    virtual ~IDiceTossARManager() = default;
    // Only on phones that can tell how far away things are.
    virtual bool ShouldUseArDiceToss() const = 0;
    // Shows what the phone sees. The tray lies on the ground as soon as that is found.
    virtual Engine::Task<DiceTray*> Begin() = 0;
    // The board is seen again; the tray is gone.
    virtual void Stop() = 0;
};

}  // namespace Orvex
