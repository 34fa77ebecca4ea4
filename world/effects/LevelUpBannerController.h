#pragma once

#include "app/widgets/FactionVisuals.h"

namespace Orvex {

// The banner of a new level, in the colours of a faction. It unrolls, and is wiped away.
class LevelUpBannerController : public Component {
public:
    void Reveal(int level, Faction::FactionColor team);
    bool IsRevealed() const { return _isRevealed; }
    Task<> Wipe();

    void OnCreate() override { _banner->Hide(); }

private:
    Slot<Panel> _banner{this, "banner"};
    Slot<Picture> _animal{this, "animal"};
    Slot<Label> _level{this, "level"};
    bool _isRevealed = false;
};

}  // namespace Orvex
