#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class BoardKit;
class Effects;
class SoundManager;

// The robber, who comes from the sky and jumps from one faction's land to the other's. Places are in the
// world.
class RobberJumper : public Component {
public:
    // The ground shakes where it lands.
    Task<> JumpToPosition(glm::vec3 place, float seconds = 1);
    // To come back later.
    Task<> JumpOut(float seconds = 1) { return Leave(30, 10, seconds); }
    // For good, a little farther.
    Task<> Hide(float seconds) { return Leave(40, 25, seconds); }

    void OnCreate() override;

private:
    glm::vec3 Away(float up, float aside) const;
    Task<> Leave(float up, float aside, float seconds);

    Inject<BoardKit> _kit;
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    Ref<Node> _pin;  // what is seen of it
    bool _isPlaced = false;
};

}  // namespace Orvex
