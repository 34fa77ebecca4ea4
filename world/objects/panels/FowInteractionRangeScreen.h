#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Tells whether the player is near enough to explore a place. Whoever shows it knows the place and the range:
//   auto& range = canvas.Host().Create<FowInteractionRangeScreen>();
//   range.OnExplorePOI.Add(*this, &Ruin::Explore);
//   range.Enter(inRange);  // then Switch(inRange) on the way
class FowInteractionRangeScreen : public Component {
public:
    HandlerList<> OnExplorePOI, OnClosePOI;

    void Enter(bool inRange);
    void Switch(bool inRange);
    void Exit();
    void ExplorePOI();
    void Close();

    void OnCreate() override;

private:
    // From below the lower edge, and back.
    void Slide(bool showsWithin, bool showsOutOf, float seconds);

    Slot<Element> _rootCanvas{this, "rootCanvas"};
    Slot<CanvasGroup> _interactionRangeCanvas{this, "interactionRangeCanvas"},
        _explorePOICanvas{this, "explorePOICanvas"};
    Slot<Panel> _withinInteractionDialog{this, "withinInteractionDialog"},
        _outOfInteractionDialog{this, "outOfInteractionDialog"};
    Slot<Button> _explorePOIButton{this, "explorePOIButton"},
        _interactionCloseButton{this, "interactionCloseButton"};
    Tween _within, _outOf;
};

}  // namespace Orvex
