/*
 * Declares a settlement marker that opens the golden view and brings its own form, entry and
 * tutorial hand. The base class calls for these through the overrides, while the landing is a
 * private coroutine that OnCreate starts.
 */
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

    void OnCreate() override;

protected:
    Form GetForm() override;
    ScreenId<Orvex::MapEntity> Screen() const override { return kGoldenView; }
    void Enter() override;
    bool NeedsHand() override;
    int HandPriority() const override { return TutorialHand::kHint; }

private:
    Task<> Land();
    Inject<IPlayerApi> _playerApi;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<QuestChainController> _quests;
};

}  // namespace Orvex
