#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class Deals;
class HarvestApi;

// Whoever plays the card of a dice game, wherever that is, comes here. Dice that lie stay on this device until
// the server has counted them, also when the game ends before.
class DiceTossCards : public Service {
public:
    // What they have brought; nothing if the server refuses them, or had counted them before.
    Task<Inventory::RewardsProto> Count(Iap::DiceTossMinigameRequestProto toss);

    void OnCreate() override;

private:
    Task<> CountLeftOver();

    Inject<Deals> _deals;
    Inject<HarvestApi> _harvest;
    Inject<Engine::StoredSettings> _settings;
    bool _isCounting = false;
};

}  // namespace Orvex
