/*
 * Shows one of two dialogs, for a player within range or out of it, by sliding them up and down.
 * Enter raises the fitting one, Switch swaps them, and Exit lowers both and hides the screen.
 */
#include "world/objects/panels/FowInteractionRangeScreen.h"

namespace Orvex {

void FowInteractionRangeScreen::OnCreate() {
    _explorePOIButton->Clicked.Add(*this, &FowInteractionRangeScreen::ExplorePOI);
    _interactionCloseButton->Clicked.Add(*this, &FowInteractionRangeScreen::Close);
    _explorePOICanvas->SetBlocksTouches(false);
    _rootCanvas->Hide();
}

void FowInteractionRangeScreen::Enter(bool inRange) {
    _interactionRangeCanvas->SetBlocksTouches(true);
    _interactionRangeCanvas->SetAlpha(1);
    _rootCanvas->Show();
    // Out of range, the canvas for exploring takes no touches.
    _explorePOICanvas->SetBlocksTouches(inRange);
    Slide(inRange, !inRange, 0.5f);
}

void FowInteractionRangeScreen::Switch(bool inRange) {
    _explorePOICanvas->SetBlocksTouches(inRange);
    // Half the time that Enter takes, as the screen is already up.
    Slide(inRange, !inRange, 0.25f);
}

void FowInteractionRangeScreen::Exit() {
    _explorePOICanvas->SetBlocksTouches(false);
    Slide(false, false, 0.5f);
    _interactionRangeCanvas->SetBlocksTouches(false);
    _interactionRangeCanvas->SetAlpha(0);
    _rootCanvas->Hide();
}

void FowInteractionRangeScreen::ExplorePOI() {
    // Handlers run before Exit, while the screen is still shown.
    OnExplorePOI.Run();
    Exit();
}

void FowInteractionRangeScreen::Close() {
    OnClosePOI.Run();
    Exit();
}

void FowInteractionRangeScreen::Slide(bool showsWithin, bool showsOutOf, float seconds) {
    constexpr float kHeight = 500;
    // Running tweens are stopped first, or the old and new ones would pull the same dialog to
    // different heights.
    _within.Kill();
    _outOf.Kill();
    _within = MoveAnchored(*_withinInteractionDialog, {0, showsWithin ? kHeight : 0}, seconds);
    _outOf = MoveAnchored(*_outOfInteractionDialog, {0, showsOutOf ? kHeight : 0}, seconds);
}

}  // namespace Orvex
