#pragma once

#include "economy/EconomySignals.h"
#include "world/effects/Effects.h"

namespace Orvex {

// What a card costs rises from below, becomes the card, and all that were crafted go into the bag.
class CardCraftingVFX : public Service, public CraftingVisuals {
public:
    Task<> Craft(const Card::CardProto& card, int amount) override;

private:
    Inject<Effects> _effects;
    Task<> _crafting;
};

}  // namespace Orvex
