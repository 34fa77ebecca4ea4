/*
 * Offers MapMoments a celebration once the player's level exceeds _level, the last one known.
 * There 0 means not known yet, so the first level to arrive is only noted: 0 to 12 passes quietly,
 * 12 to 13 is celebrated.
 */
#include "world/hud/LevelUpNotice.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/IPlayer.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void LevelUpNotice::OnCreate() {
    _level = Level();
    On<InventoryApiUpdatedSignal>([this] {
        if (_level == 0) _level = Level();
    });
    _moments->Add(*this, {.isDue = [this] { return _level > 0 && Level() > _level; },
                          .play = [this] { return Celebrate(); }});
}

int LevelUpNotice::Level() const { return _inventory->Held().Get<Inventory::PlayerStatsProto>().level(); }

Task<> LevelUpNotice::Celebrate() {
    // Noted first, which ends isDue; a jump from 12 to 14 is celebrated once, as 14.
    _level = Level();
    _sound->PlaySfx("stg_player_levelup");
    _banner->Reveal(_level, _player->PlayerFaction());
    co_await Seconds(3);
    co_await _banner->Wipe();
}

}  // namespace Orvex
