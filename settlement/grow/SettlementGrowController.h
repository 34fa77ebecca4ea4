#pragma once

#include "economy/widgets/ResourcesUi.h"
#include "engine/core/Task.h"

namespace Orvex {

class DealStack;
class Effects;
class SoundManager;

// The player's cards of each resource, from which those for a tile are dealt.
class SettlementGrowController : public Component {
public:
    // What one contribution costs, and how many the player has chosen. Piles that lack cards turn red.
    void Initialize(const Resource::CurrencyProto& resourcesCost, int amount);
    // The cards leave over the upper edge of the screen and fall onto that point of the world. It ends when
    // the contribution can be sent.
    Task<> DealCards(glm::vec3 target);
    // Until the last of them has landed.
    Task<> falling;

    void OnCreate() override;

private:
    Task<> PlayFallingCardsAnimation(glm::vec3 target);

    Slot<ResourcesUi> _resourcesUi{this, "resources"};
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    std::vector<DealStack*> _dealableCardStacks;
    int _amount = 1;
    bool _isDealing = false;
};

}  // namespace Orvex
