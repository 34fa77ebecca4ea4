#pragma once

namespace Orvex {

// The dice of a settlement: on the table, at rest, taken away as the place is out of reach, and put back.
struct DiceTossStarted {};
struct DiceTossLanded {
    int Score;
    bool HitGold;
};
struct DiceTossAborted {};
struct DiceTossFinished {
    bool RewardsCollected;
};
// While they are on the table: this is the player's first harvest, which is explained.
struct InvokeTutorial {};

}  // namespace Orvex
