#pragma once

#include "guide/QuestChainController.h"
#include "services/inventory/InventoryManager.h"

namespace Orvex {

// The quest about crafting waits: no more cards fit, so the player builds something first.
inline bool NeedsRoomToCraft(const QuestChainController& chain, const InventoryManager& bag) {
    return bag.DevCardsFull() && chain.CanTutorialStepStart(MainTutorialSteps::CRAFT_CARD);
}

}  // namespace Orvex
