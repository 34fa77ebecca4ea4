/*
 * Shows the player's figure as a small portrait and keeps a copy of the last avatar, so that the
 * figure can be built again. What a newcomer has chosen in NewGame wins over what the signal
 * brings.
 */
#include "avatar/LoadUiAvatar.h"

#include "avatar/NewGame.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/player/IPlayer.h"

namespace Orvex {

// Head and shoulders.
void LoadUiAvatar::OnJoin() {
    CustomUiAvatar::OnJoin();
    SetCameraMode(CameraMode::LockupView);
}

void LoadUiAvatar::OnCreate() {
    On<CreateUiAvatars>([this](const auto& signal) { CreateAvatar(signal.AvatarProto); });
    // A newcomer's faction is enough to start; the empty avatar counts only if none is saved.
    if (_newGame->LoadData().Faction) CreateAvatar({});
}

void LoadUiAvatar::OnEnable() {
    CustomUiAvatar::OnEnable();
    if (_avatar && !CharacterContainer()) CreateAvatar(*_avatar);
}

void LoadUiAvatar::CreateAvatar(const Inventory::AvatarProto& avatar) {
    // OnEnable passes *_avatar itself, which needs no second copy.
    if (_avatar.get() != &avatar) _avatar = std::make_shared<Inventory::AvatarProto>(avatar);
    const NewGame::Data& chosen = _newGame->LoadData();
    AvatarContainer& figure = chosen.Faction ? Build(chosen.Avatar.value_or(avatar), chosen.Faction)
                                             : Build(avatar, _playerApi->PlayerFaction());
    AvatarCameraRenderer::StandFor(CameraMode::LockupView, figure.Host());
    figure.CharacterAnimator().SetTrigger("Portrait");
}

}  // namespace Orvex
