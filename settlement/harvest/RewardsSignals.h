#pragma once

namespace Orvex {

// What a harvest has brought is shown from here to there, whatever it came from.
struct RewardsStarted {};
struct RewardsFinsihed {};

// --- The player's first harvest is explained
// They have seen what was rolled: the lesson goes on.
struct TutorialStarted {};
// The chit of the roll turns into the wild one, or back.
struct InvokeTutorialUpdateChit {
    bool ShowWild;
};
struct InvokeTutorialGiveRewards {};
// The lesson is over.
struct EndTutorial {};

}  // namespace Orvex
