#include "tutorial/stage/TutorialMockAvatar.h"

#include "avatar/AvatarContainer.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/scene/HideWhenPOIOpens.h"

namespace Orvex {

void TutorialMockAvatar::OnEnable() {
    _player = _playerAvatarMovementController->GetCharacterContainer().Host();
    _playerPrevPosition = _player->Position();
    _playerPrevRotation = _player->Rotation();
    SetPartOfScene(true);
    SnapAvatarToHere();
}

void TutorialMockAvatar::SetPartOfScene(bool isPart) {
    auto* sight = _playerAvatarMovementController->PlayerContainerTransform().Get<HideWhenPOIOpens>();
    sight->minds = isPart ? sight->minds & ~kStage : sight->minds | kStage;
    sight->Refresh();
}

void TutorialMockAvatar::SnapAvatarToHere() {
    if (!_player) return;
    _player->SetPosition(Host().Position());
    _player->SetRotation(Host().Rotation());
}

void TutorialMockAvatar::OnDisable() {
    if (!_player) return;
    _player->SetPosition(_playerPrevPosition);
    _player->SetRotation(_playerPrevRotation);
    SetPartOfScene(false);
}

}  // namespace Orvex
