#pragma once

#include "app/widgets/FactionVisuals.h"

namespace Orvex {

// "3 victory points", in the colours of the faction that has earned them.
class VictoryPointEarnedUi : public Component {
public:
    // It leaves after a moment or with a tap, and is gone then.
    Task<> Play(Faction::FactionColor faction, int64_t amount);

private:
    Slot<Button> _banner{this, "points"};
    Slot<Picture> _logo{this, "logo"};
    Slot<Label> _title{this, "title"}, _faction{this, "faction"};
};

}  // namespace Orvex
