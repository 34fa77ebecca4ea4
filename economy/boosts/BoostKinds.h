#pragma once

#include <span>

#include "protocol/Forward.h"

namespace Orvex {

// Where a boost works.
enum class BoostType { NULL_, Player, Settlement, ResourceCenter };

struct BoostKind {
    Modifier::ModifierType modifier;
    BoostType where;
    const char* cardId;       // of those for places
    const char* storeItemId;  // where the shop has it
};
std::span<const BoostKind> AllBoostKinds();
// One that works nowhere, for what is no boost of a card.
const BoostKind& BoostKindOf(Modifier::ModifierType modifier);

}  // namespace Orvex
