#pragma once

#include <map>
#include <optional>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class HarvestApi;
class PlayerApi;
class PlayerInventoryUpdate;
class SeasonUtility;

// Whoever plays the card of a dice game, wherever that is, comes here. Dice that lie stay on this device
// until the server has counted them, also when the game ends or another player signs in before.
class DiceTossCards : public Service {
public:
    // What they have brought; none if the server refuses them. Who has left the table by then is shown it
    // here.
    Task<std::optional<Inventory::RewardsProto>> Count(Iap::DiceTossMinigameRequestProto toss,
                                                       Ref<Component> table = {});

    void OnCreate() override;

private:
    void Play(const Inventory::CardItemProto& card);
    void CountLeftOver();
    void Save();
    Inventory::RewardsProto WorthOfAll(const Iap::DiceTossMinigameRequestProto& toss) const;

    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerApi> _playerApi;
    Inject<SeasonUtility> _season;
    Inject<Engine::StoredSettings> _settings;
    std::map<std::string, std::string> _uncounted;  // throws by the uids of their cards
    std::string _key;                               // under which they are stored
};

}  // namespace Orvex
