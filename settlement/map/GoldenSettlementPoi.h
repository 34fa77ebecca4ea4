#pragma once

#include "settlement/map/SettlementMarker.h"

namespace Orvex {

class IPlayerApi;
class InventoryApi;
class InventoryManager;
class QuestChainController;

// The player's hometown.
class GoldenSettlementPoi : public SettlementMarker {
public:
    using SettlementMarker::SettlementMarker;

protected:
    Form GetForm() override;
    ScreenId<Orvex::MapEntity> Screen() const override { return kGoldenView; }
    void Enter() override;
    bool NeedsHand() override;

private:
    Inject<IPlayerApi> _playerApi;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventory;
    Inject<QuestChainController> _quests;
};

}  // namespace Orvex
