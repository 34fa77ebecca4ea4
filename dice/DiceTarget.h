#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"

namespace Engine {
class ModelKit;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class SoundManager;

// The gold coin that lies among the dice. A die that comes to rest on it wins gold.
class DiceTarget : public Component {
public:
    HandlerList<> OnHit;

    // Up to that far from where it is.
    void RandomizePosition(float maxDistance);

    // How many dice lie on it.
    void Activate();
    void Deactivate();
    bool IsActivated() const { return _activateCount > 0; }

    // It hops, spins and flies to that place of the world. Ends when it is gone.
    Task<> Collect(glm::vec3 flyTo);

    void OnCreate() override;

private:
    Inject<ModelKit> _kit;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<SoundManager> _sound;
    int _activateCount = 0;
};

}  // namespace Orvex
