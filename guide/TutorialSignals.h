#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/ui/Widgets.h"

namespace Orvex {
inline constexpr ScreenId<> kIntroTutorialScreen{"IntroTutorial"};
}

// What tutorials hear from the screens in which they take place, and ask of them.
namespace Orvex::TutorialSignals {

// --- From a town
// What the player will be led to: the button with which building begins, then each free plot.
struct DetectedTutorialStart {
    Ref<Button> BuildButton;
    Ref<Node> BuildPlot = {};
};
struct SettlementViewUiBuildGrowEntered {};
struct CarouselSwiped {};
struct BuildScreenConfirmButtonPressed {};
struct BuildPlotTapped {};
// The player has seen what a card has become.
struct PlayCardAnimationComplete {};

// --- From a dice game. All but the first drag and the end come only when a lesson goes along with it.
struct TutorialInitSignal {};
struct TutorialFirstDiceDragSignal {};
struct TutorialNoRewardDesertSignal {};
struct TutorialNoRewardOceanSignal {};
struct TutorialTryAgainSignal {};  // another die is there
struct TutorialCompleteSignal {};  // the dice have brought something
struct TutorialEndGameSignal {};   // what was to be recorded is, and the game is gone

// --- To a dice game that is open: it goes on until a throw has brought something, and leaves explaining to
// whoever asks this.
struct DiceTossMinigameTutorialSignal {};

// --- To a town
struct ForceClose {};
struct ShowEmptyScreen {};
struct DisableBuilding {};
// The player is to look through the cards first: until another one is in the middle, nothing else works.
struct InvokeSwipeTutorial {};
// Lessons about a hometown speak in place of the notice that there are no cards.
struct MainScreenOpened {
    bool HideBuildCanvas = false;
};

// --- To whoever shows a card: as if the player had pressed the button
struct ForcePlayCard {
    bool IsUpgrade = false;
};
struct GotoUnlockScreen {};
struct ForceUnlockCard {};  // where cards are researched

}  // namespace Orvex::TutorialSignals
