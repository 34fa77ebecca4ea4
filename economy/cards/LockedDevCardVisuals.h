#pragma once

#include "economy/cards/CardView.h"
#include "economy/cards/LockedCardRig.h"

namespace Orvex {

class CommonSkipButton;
class SoundManager;

// A card that has just been researched: it leaves its sleeve and flies into the backpack. When others wait,
// the player draws the next one.
class LockedDevCardVisuals : public Component {
public:
    // Once.
    Task<> PlayReveal(const Card::CardProto& card, int cardsRemaining);
    // Held before the flight, for whoever has something to say first.
    void PauseAnimation(bool pause) { _pauseAnimation = pause; }

    void OnCreate() override;

private:
    Task<> Unwrap();

    Slot<LockedCardRig> _rig{this, "rig"};
    Slot<CardView> _card{this, "card"};
    Slot<Picture> _backpack{this, "backpack"};
    Slot<Button> _drawButton{this, "drawButton"};
    Inject<CommonSkipButton> _skip;
    Inject<SoundManager> _sound;
    bool _hasRevealed = false, _pauseAnimation = false;
};

}  // namespace Orvex
