#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class CraftingUtility;
class InventoryManager;
class MapMoments;
class QuestChainController;
class ScreenHistoryManager;

inline constexpr ScreenId<> kGrantBuildingCards{"BuildingCardsUnlock"};

// Shows the first building cards as soon as the story has opened their deck.
class BuildingCardsWatch : public Service {
public:
    void OnCreate() override;

private:
    bool IsDue() const;
    Task<> Grant();

    Inject<CraftingUtility> _crafting;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapMoments> _moments;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _history;
};

}  // namespace Orvex
