#pragma once

#include "engine/ui/Graphic.h"
#include "protocol/Forward.h"

namespace Orvex {

// The most notable part of some rewards: a card by its rarity, else a currency, else experience.
class DisplayRewardImage : public Picture {
public:
    void UpdateGraphics(const Inventory::RewardsProto& rewards);
};

}  // namespace Orvex
