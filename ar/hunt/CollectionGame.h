#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Widgets.h"

namespace Engine {
class ModelKit;
}

namespace Orvex {

class Effects;
class SoundManager;

// Gems come out of the ground all around the player, who has a few seconds to touch as many as can be found.
// What shows along the bottom meanwhile.
class CollectionGame : public Component {
public:
    float gameLengthSeconds = 15;
    int numberOfGemsToSpawn = 100;

    // They hover over the ground of that node. Ends with their number when the time is up.
    Task<int> Play(Node& ground);

    void OnCreate() override;

private:
    void AddGem(Node& ground);
    void Collect(Node& gem);

    Slot<Label> _timer{this, "timer"}, _gemCount{this, "gemCount"};
    Slot<ProgressBar> _timeLeft{this, "timeLeft"};
    Slot<CanvasGroup> _gamePanel{this, "gamePanel"};
    Inject<Effects> _effects;
    Inject<ModelKit> _kit;
    Inject<SoundManager> _sound;
    std::vector<Ref<Node>> _gems;
    int _collected = 0;
};

}  // namespace Orvex
