#pragma once

#include "engine/core/Node.h"
#include "services/inventory/RewardSignals.h"
#include "world/effects/Effects.h"
#include "world/effects/TokenModels.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;

// So many of each are thrown in each wave. Very large amounts become fewer.
struct TokenWaves {
    int count = 0, inWave = 0;
    static constexpr int kMostWaves = 25, kMostInWave = 15;
    static TokenWaves Of(int tokens, int softMostInWave, std::string_view name);
};

// Resources, gold, experience and the like burst out of its place, lie there for a moment and fly into the
// bag.
class CollectibleTokenVisuals : public Component, public RewardVisuals {
public:
    using Counts = std::map<Token, int>;

    Task<> Fly(const RewardsCollectedSignal& signal) override { return SpawnTokens(signal.Rewards); }
    // Ends when all have arrived; at once when there is nothing to see, or some are still under way.
    Task<> SpawnTokens(const Inventory::RewardsProto& rewards);
    Task<> SpawnTokens(Counts counts);

    bool IsRunning() const { return _running; }
    // Lets go of those that wait.
    void Collect();
    // Also those that would lie for a while.
    void ForceCollect();
    // No further ones; those that are there arrive.
    void CompletePrematurely();

    bool RequireCollectionCall = false;            // they lie until Collect
    std::optional<FlightTarget> CollectionTarget;  // else the bag
    std::function<void()> OnParticleComplete;      // for each
    Effects* Stage = nullptr;                      // else the world's
    float Ground = 0;

    void OnCreate() override;
    void OnDestroy() override { CompletePrematurely(); }

private:
    static constexpr int kSoftParticleLimit = 200;  // for all kinds together
    void Release(bool now);

    Inject<Effects> _worldStage;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    std::shared_ptr<FlightOrders> _orders;
    bool _running = false;
};

}  // namespace Orvex
