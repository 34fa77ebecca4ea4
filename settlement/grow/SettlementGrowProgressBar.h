#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Fills before the player's eyes, with a glow where it grows.
class SettlementGrowProgressBar : public ProgressBar {
public:
    void OnCreate() override;
    void SetProgress(float ratio, bool vfxOn, float seconds = 1);

private:
    Slot<Picture> _glare{this, "glare"};
    Tween _fill;
};

}  // namespace Orvex
