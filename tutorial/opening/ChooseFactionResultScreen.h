#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "world/effects/LensFlareRig.h"

namespace Orvex {

// The name of the faction that the player has joined, in a bright light.
class ChooseFactionResultScreen : public Component {
public:
    void Show(Faction::FactionColor faction);

private:
    Slot<Picture> _banner{this, "banner"};
    Slot<Label> _teamNameText{this, "teamNameText"};
    Slot<LensFlareRig> _lensFlare{this, "lensFlare"};
};

}  // namespace Orvex
