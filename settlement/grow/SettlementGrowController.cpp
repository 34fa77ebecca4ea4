/*
 * Deals the chosen number of cards from the piles and lets as many of each resource fall in the
 * world. Initialize stores the number and resets the piles, so it has to come before DealCards.
 * DealCards returns once the piles are dealt, while the falling cards run on in their own task,
 * left in `falling` for the caller to take.
 */
#include "settlement/grow/SettlementGrowController.h"

#include "engine/core/FrameLoop.h"
#include "engine/ui/Canvas.h"
#include "runtime/data/Layers.h"
#include "runtime/media/SoundManager.h"
#include "settlement/grow/DealStack.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

void SettlementGrowController::OnCreate() {
    for (const auto* card : Host().GetAllInChildren<ResourceCardUi>(true))
        _dealableCardStacks.push_back(&card->Host().Add<DealStack>());
}

void SettlementGrowController::Initialize(const Resource::CurrencyProto& resourcesCost, int amount) {
    // A reset now would destroy the clones in mid-flight, so the call is dropped, along with its
    // new amount.
    if (_isDealing) return;
    _amount = amount;
    for (DealStack* stack : _dealableCardStacks) stack->Reset();
    _resourcesUi->SetHasEnough(resourcesCost, amount);
}

Task<> SettlementGrowController::DealCards(glm::vec3 target) {
    constexpr float kSequenceSeconds = 2.25f, kDealSeconds = 2;
    _isDealing = true;
    const Rect screen = Host().GetInParents<Canvas>()->Transform().WorldArea();
    // Half the width across and a fifth of the height beyond the edge: 1200 on a screen 1000 high
    // that starts at 0.
    const glm::vec2 above = screen.Min() + screen.Size() * glm::vec2(0.5f, 1.2f);
    for (DealStack* stack : _dealableCardStacks)
        if (stack->GetCost() > 0)
            stack->DealStackTo({.to = stack->Host().AsRect()->ToLocal(above),
                                .seconds = kDealSeconds,
                                .cards = _amount,
                                .ease = Ease::OutExpo,
                                .inSequence = true});
    _sound->PlaySfx("st_grow_cards_contribution");
    // Not awaited here: it has to overlap with the deal, whose first cards are gone by the time it
    // drops its own.
    falling = PlayFallingCardsAnimation(target);
    // A quarter of a second longer than the deal, so Initialize is let in again only after the
    // flights.
    co_await RealSeconds(kSequenceSeconds);
    _isDealing = false;
}

Task<> SettlementGrowController::PlayFallingCardsAnimation(glm::vec3 target) {
    // Taken before the wait, so that as many fall as were dealt.
    const int count = _amount;
    co_await Seconds(1);
    FallingCardsVFX cards{.onto = target + glm::vec3(0, 2, 0)};
    cards.layer = Layers::SettlementViewDice;  // bright, as the tile is
    cards.lumber = cards.brick = cards.grain = cards.wool = cards.ore = count;
    co_await Play(*_effects, std::move(cards));
}

}  // namespace Orvex
