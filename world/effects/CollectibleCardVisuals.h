#pragma once

#include "engine/core/Node.h"
#include "services/inventory/RewardSignals.h"
#include "world/effects/Effects.h"

namespace Orvex {

// The player has seen enough of the cards that a tutorial holds in front of him.
struct CloseCardSignal {};

// Cards come out of its place, stand as a fan to be looked at, and go into the bag.
class CollectibleCardVisuals : public Component, public RewardVisuals {
public:
    static constexpr int MAX_CARDS = 15;  // more are not shown

    Task<> Fly(const RewardsCollectedSignal& signal) override;
    // By their ids.
    Task<> Run(std::vector<std::string> cards);
    bool IsRunning() const { return _running > 0; }

    // Not while a tutorial holds them.
    void CompletePrematurely();
    // The next ones stay in sight for some seconds, or until they are closed.
    void ActivateTutorialMode() { _hold = Hold::ForSeconds; }
    void ActivateTutorialModeWithCallBack() { _hold = Hold::UntilClosed; }
    void CloseCard();

    std::optional<FlightTarget> CollectionTarget;  // else the bag
    Effects* Stage = nullptr;                      // else the world's

    void OnCreate() override;

private:
    enum class Hold : uint8_t { No, ForSeconds, UntilClosed };

    Inject<Effects> _worldStage;
    std::shared_ptr<FlightOrders> _orders;
    Hold _hold = Hold::No;
    bool _isHeld = false;
    int _running = 0;
};

}  // namespace Orvex
