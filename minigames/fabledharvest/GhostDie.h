#pragma once

#include "dice/ThrowController.h"
#include "protocol/Forward.h"

namespace Orvex {

class BoardKit;
class DiceMinigameOrvex;

// Somebody else's die: it flies in their colour onto a tile of what they have won there, and is gone.
class GhostDie : public Component {
public:
    GhostDie(Faction::FactionColor faction, DiceMinigameOrvex& onto) : _faction(faction), _onto(onto) {}
    void OnCreate() override;
    void OnFixedUpdate() override;

private:
    Task<> Vanish();

    Inject<BoardKit> _kit;
    const Faction::FactionColor _faction;
    const Ref<DiceMinigameOrvex> _onto;
    Ref<RigidBody> _body;
    float _since = 0;
    bool _hasHit = false, _isDone = false;
};

}  // namespace Orvex
