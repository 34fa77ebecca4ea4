#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class BoardKit;
class Effects;
class SoundManager;

// The robber, who comes from the sky and jumps from one faction's land to the other's.
class RobberJumper : public Component {
public:
    // In the world.
    Task<> JumpToPosition(glm::vec3 place, float seconds = 1);
    Task<> JumpOut(float seconds = 1);

    void OnCreate() override;

private:
    glm::vec3 Away() const;

    Inject<BoardKit> _kit;
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    Ref<Node> _pin;  // what is seen of it
    bool _isPlaced = false;
};

}  // namespace Orvex
