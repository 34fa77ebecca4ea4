#pragma once

#include "economy/EconomySignals.h"
#include "world/effects/Effects.h"

namespace Orvex {

class CommonSkipButton;

// The resources that a card costs leave the price, gather in a pile and turn into the card; all that were
// crafted go into the bag. A touch speeds it up.
class CardCraftingVFX : public Service, public CraftingVisuals {
public:
    Task<> Craft(const Card::CardProto& card, int amount, const Ref<Node>& price) override;

    void OnCreate() override;

private:
    Inject<Effects> _effects;
    Inject<CommonSkipButton> _skip;
    Task<> _crafting;
};

}  // namespace Orvex
