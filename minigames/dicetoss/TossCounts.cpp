#include "minigames/dicetoss/TossCounts.h"

#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

void TossCounts::Add(int multiplier, std::span<const DiceMinigameResourceType> tiles) {
    ++dice;
    doubled += multiplier > 1;
    splashes += tiles.empty();
    for (const auto tile : tiles) {
        deserts += tile == DiceMinigameResourceType::Desert;
        if (!ResourceOf(tile)) continue;
        ++paying;
        worth += multiplier;
    }
}

const char* TossCounts::Verdict() const {
    if (!paying) return "Better luck next time!";
    if (worth > paying && !deserts && !splashes) return "A perfect throw!";
    return worth > dice ? "Great throw!" : "Not bad!";
}

}  // namespace Orvex
