#pragma once

#include "economy/EconomySignals.h"
#include "engine/core/Scoped.h"

namespace Orvex {

template <class Signal>
bool IsHeard(const Scoped& by) {
    return !by.Scope().SignalsFor<Signal>().template Handlers<Signal>().Empty();
}

// Others use the cards of their features, and say so by listening.
struct CardTaker {
    static const CardTaker& Of(CardUse use);
    bool (*IsThere)(const Scoped& by);
    void (*Take)(Scoped& by, const Inventory::CardItemProto& card);
};

}  // namespace Orvex
