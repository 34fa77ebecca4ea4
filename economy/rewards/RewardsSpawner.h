#pragma once

#include "engine/core/Node.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

class CommonSkipButton;
class RewardsManagerController;
class SoundManager;

// Shows what players get, whoever says so: first it flies to them, then it is counted at the side of the
// screen.
class RewardsSpawner : public Service {
public:
    // Something flies.
    bool IsShowingRewards() const { return _flying > 0; }
    // Nor is anything still being counted.
    bool HaveAllBeenSeen() const;
    // Until all of it has been seen: `co_await _rewards->Show(reply->rewards());`
    Task<> Show(const Inventory::RewardsProto& rewards);

    void OnCreate() override { On(&RewardsSpawner::OnRewards); }

private:
    Task<> OnRewards(const RewardsCollectedSignal& signal);
    Task<> Fly(const RewardsCollectedSignal& signal, const Inventory::RewardsProto& rewards);
    RewardsManagerController& Panel();

    Inject<Node> _scene;
    Inject<SoundManager> _sound;
    Inject<CommonSkipButton> _skip;
    // Over the whole screen, and an achievement's medal.
    Inject<RewardVisuals> _screenVisuals{"ScreenSpace", Need::Optional};
    Inject<RewardVisuals> _medalVisuals{"Achievement", Need::Optional};
    Ref<RewardsManagerController> _panel;
    int _flying = 0;
};

}  // namespace Orvex
