/*
 * Settles the player's look and faction between the server and the choices made before, and passes
 * each new look on to the figures in the interface.
 */
#include "world/LoadPlayer.h"

#include "avatar/AvatarContainer.h"
#include "avatar/AvatarSignals.h"
#include "avatar/NewGame.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/camera/PlayerAvatarMovementController.h"

namespace Orvex {

void LoadPlayer::OnCreate() {
    On<SetAvatarSignal>([this](const SetAvatarSignal& signal) { Fire(CreateUiAvatars{signal.avatarProto}); });
    On<FactionChosenSignal>([this] {  // whose colours are put on at once
        const Inventory::AvatarProto look = _player->GetCharacterContainer().tempProto();
        Fire(SetAvatarSignal{look});
    });
}

Task<> LoadPlayer::Load() {
    Fire(PlayerLoadedSignal{});
    const auto known = _inventory->Held().All<Inventory::AvatarProto>();  // one at most
    const NewGame::Data& chosen = _newGame->LoadData();
    Inventory::AvatarProto avatar;
    // The look known to the server is used only if none was chosen anew; only a look from the
    // other branch has to be saved.
    if (!known.empty() && !chosen.Avatar) {
        avatar = *known.begin();
    } else {
        // The figure is there already and has put on something.
        avatar = chosen.Avatar.value_or(_player->GetCharacterContainer().tempProto());
        co_await _playerApi->SetAvatar(avatar);
    }
    // A faction that the player has already is never replaced by the chosen one. After a change
    // the player is fetched again before the look goes out.
    if (chosen.Faction && !_playerApi->PlayerFaction()) {
        co_await _playerApi->ChangeFaction(chosen.Faction);
        co_await _playerApi->GetPlayer(true);
    }
    Fire(SetAvatarSignal{avatar});
}

}  // namespace Orvex
