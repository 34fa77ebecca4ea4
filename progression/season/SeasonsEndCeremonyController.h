#pragma once

#include "engine/ui/Widgets.h"
#include "progression/rankings/FactionScore.h"
#include "progression/season/Podium.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class InventoryManager;
class PlayerApi;
class PlayerInventoryUpdate;
class SoundManager;
struct Standings;

// How a season ended: the factions come onto their steps, the player among them.
class SeasonsEndCeremonyController : public Component {
public:
    // Until the player has seen enough of it. The next time it is as it was left.
    Task<> Celebrate(std::string seasonId, std::string title);

private:
    Task<> Begin(std::string seasonId);
    void ShowWinner(const Standings& standings);

    Slot<Label> _ended{this, "ended"}, _winner{this, "winner"};
    Slot<Podium> _podium{this, "podium"};
    Slot<FactionScore> _first{this, "first"}, _second{this, "second"}, _third{this, "third"};
    Slot<Button> _continueButton{this, "continueButton"};
    Inject<InventoryManager> _inventoryManager;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SoundManager> _sound;
    bool _hasBegun = false, _continueExitsScreen = false;
};

}  // namespace Orvex
