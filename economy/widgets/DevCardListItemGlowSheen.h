/*
 * Moves a panel from 300 down to -300 in a loop, as a coroutine started on enabling. Each round
 * resets place and alpha, lets the light appear and fade while it moves, then rests two seconds.
 */
#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Light that sweeps over a card, again and again.
class DevCardListItemGlowSheen : public Panel {
public:
    void OnEnable() override { Sweep(); }

private:
    Task<> Sweep() {
        for (;;) {
            Transform().SetAnchoredPosition({Transform().AnchoredPosition().x, 300});
            SetAlpha(0);
            // Not awaited, so it runs beside the move: the light is gone after 0.875 of the 2
            // seconds.
            Sequence(*this)
                .Append(Fade(*this, 1, 0.125f).SetEase(Ease::InQuad))
                .Append(Fade(*this, 0, 0.75f).SetEase(Ease::OutQuad))
                .Run();
            const glm::vec2 end(Transform().AnchoredPosition().x, -300);
            co_await MoveAnchored(*this, end, 2).SetEase(Ease::OutQuad);
            co_await Seconds(2);
        }
    }
};

}  // namespace Orvex
