#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class PlayerAvatarMovementController;

// While it is on, the player's own figure stands here, also where it would make way for a scene; then it goes
// back to where it was.
class TutorialMockAvatar : public Component {
public:
    void SnapAvatarToHere();

    void OnEnable() override;
    void OnLateUpdate() override { SnapAvatarToHere(); }
    void OnDisable() override;

private:
    void SetPartOfScene(bool isPart);

    Inject<PlayerAvatarMovementController> _player;
    Ref<Node> _figure;
    glm::vec3 _playerPrevPosition{0};
    glm::quat _playerPrevRotation{};
};

}  // namespace Orvex
