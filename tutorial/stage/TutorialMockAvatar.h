#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class PlayerAvatarMovementController;

// While it is on, the player's own figure stands here; then it goes back to where it was.
class TutorialMockAvatar : public Component {
public:
    void SnapAvatarToHere();

    void OnEnable() override;
    void OnLateUpdate() override { SnapAvatarToHere(); }
    void OnDisable() override;

private:
    Inject<PlayerAvatarMovementController> _playerAvatarMovementController;
    Ref<Node> _player;
    glm::vec3 _playerPrevPosition{0};
    glm::quat _playerPrevRotation{};
};

}  // namespace Orvex
