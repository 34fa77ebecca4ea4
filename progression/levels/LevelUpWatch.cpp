#include "progression/levels/LevelUpWatch.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void LevelUpWatch::OnCreate() {
    _level = Level();
    On<InventoryApiUpdatedSignal>([this] {
        if (_level == 0) _level = Level();
    });
    _moments->Add(*this, {.isDue = [this] { return _level > 0 && Level() > _level; },
                          .play = [this] { return Celebrate(); }});
}

int LevelUpWatch::Level() const { return _inventory->Held().Get<Inventory::PlayerStatsProto>().level(); }

// Of several new ones the last.
Task<> LevelUpWatch::Celebrate() {
    _level = Level();
    Fire(kLevelUp.With(_level));
    co_await Until([this] { return !_history->IsOpen(kLevelUp); });
}

}  // namespace Orvex
