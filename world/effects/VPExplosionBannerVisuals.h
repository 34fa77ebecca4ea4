/*
 * Declares the banner that tells how many points a faction won; call Init before Reveal.
 */
#pragma once

#include "app/widgets/FactionVisuals.h"

namespace Orvex {

// "+3 VP" in the colours of a faction.
class VPExplosionBannerVisuals : public Component {
public:
    void Init(Faction::FactionColor faction, int vpCount, bool isBonus);
    void Reveal(bool unscaled);
    void Lift(bool unscaled);
    Task<> Leave(bool unscaled);

    // Unseen until Reveal fades it in.
    void OnCreate() override { _banner->SetAlpha(0); }

private:
    Tween Slide(float offset, float alpha, bool unscaled);
    // Found by these names in the layout.
    Slot<Panel> _banner{this, "banner"};
    Slot<Label> _count{this, "count"}, _bonus{this, "bonus"};
};

}  // namespace Orvex
