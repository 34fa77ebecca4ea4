#include "world/hud/LevelUpNotice.h"

#include "guide/Tutorial.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/IPlayer.h"
#include "world/hud/BottomLockupController.h"

namespace Orvex {

void LevelUpNotice::OnCreate() {
    _level = Level();
    On<InventoryApiUpdatedSignal>(&LevelUpNotice::OnInventoryUpdated);
}

int LevelUpNotice::Level() const { return _inventory->Held().Get<Inventory::PlayerStatsProto>().level(); }

void LevelUpNotice::OnInventoryUpdated() {
    if (_level == 0) _level = Level();
    if (Level() > _level && !_celebration.Running()) _celebration = Celebrate();
}

Task<> LevelUpNotice::Celebrate() {
    const auto& hud = Scope().Get<BottomLockupController>();
    co_await Until([&hud] { return hud.CanSendLevelUpSignal() && !Tutorial::IsRunning(); });
    _level = Level();
    _sound->PlaySfx("stg_player_levelup");
    _banner->Reveal(_level, _player->PlayerFaction());
    co_await Seconds(3);
    co_await _banner->Wipe();
}

}  // namespace Orvex
