/*
 * Borrows the player's figure: switched on, it remembers where the figure was and sets it here,
 * again in each late update; switched off, it puts the figure back.
 */
#include "tutorial/stage/TutorialMockAvatar.h"

#include "avatar/AvatarContainer.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/scene/HideWhenPOIOpens.h"

namespace Orvex {

void TutorialMockAvatar::OnEnable() {
    _figure = _player->GetCharacterContainer().Host();
    // Has to be read before the snap below, which overwrites both.
    _playerPrevPosition = _figure->Position();
    _playerPrevRotation = _figure->Rotation();
    SetPartOfScene(true);
    SnapAvatarToHere();
}

void TutorialMockAvatar::SetPartOfScene(bool isPart) {
    auto* sight = _player->PlayerContainerTransform().Get<HideWhenPOIOpens>();
    // Only the kStage bit changes: cleared while the figure plays its part, set again afterwards.
    // Other bits stay as they are.
    sight->minds = isPart ? sight->minds & ~kStage : sight->minds | kStage;
    sight->Refresh();
}

void TutorialMockAvatar::SnapAvatarToHere() {
    if (!_figure) return;
    _figure->SetPosition(Host().Position());
    _figure->SetRotation(Host().Rotation());
}

void TutorialMockAvatar::OnDisable() {
    if (!_figure) return;
    _figure->SetPosition(_playerPrevPosition);
    _figure->SetRotation(_playerPrevRotation);
    SetPartOfScene(false);
}

}  // namespace Orvex
