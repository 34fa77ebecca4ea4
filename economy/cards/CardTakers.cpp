/*
 * Pairs, for one use of a card, the question whether its tap signal is heard with the firing of
 * that signal.
 */
#include "economy/cards/CardTakers.h"

namespace Orvex {

template <CardUse Use>
static constexpr CardTaker kTaker = {
    [](const Scoped& by) { return IsHeard<DevCardTappedSignal<Use>>(by); },
    [](Scoped& by, const Inventory::CardItemProto& card) { by.Fire(DevCardTappedSignal<Use>{card}); }};

const CardTaker& CardTaker::Of(CardUse use) {
    // Uses other than Play and Place, Build and Boost included, get the taker for Open.
    return use == CardUse::Play    ? kTaker<CardUse::Play>
           : use == CardUse::Place ? kTaker<CardUse::Place>
                                   : kTaker<CardUse::Open>;
}

}  // namespace Orvex
