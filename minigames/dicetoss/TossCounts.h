#pragma once

#include <span>

#include "dice/DiceMinigameAudioController.h"

namespace Orvex {

// What the dice of a game have come to lie on.
struct TossCounts {
    int dice = 0, doubled = 0;
    int paying = 0, worth = 0;  // tiles, and those of doubled dice twice
    int deserts = 0, splashes = 0;

    // Each tile once.
    void Add(int multiplier, std::span<const DiceMinigameResourceType> tiles);
    const char* Verdict() const;
};

}  // namespace Orvex
