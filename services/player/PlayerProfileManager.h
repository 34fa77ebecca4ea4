#pragma once

#include "engine/core/Scoped.h"
#include "services/player/IPlayer.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class PlayerApi;
class PlayerInventoryUpdate;

// What opens to a player step by step, by level or by quest; the conditions are a row each.
enum class Gate {
    DailyDice,
    People,
    Shop,
    DailyRecap,
    Inbox,
    Hometown,
    Chat,
    Roads,
    PrivateGames,
    ExplorerPoints,
    Achievements,
    Seasons
};

// The player's progress, and whether they may do something yet: `_gates->IsOpen(Gate::DailyDice)`.
class PlayerProfileManager : public Service, public IPlayerProfileManager {
public:
    bool IsOpen(Gate gate) const;
    bool CheckFeatureUnlocked(Feature::Feature feature) const override;
    // The highest one for what no level opens.
    int LevelRequiredForFeature(Feature::Feature feature) const;
    int OverrideLevel = -1;  // from 1 on it stands in for the player's own

    // From 0 to 1; 0 on the last level.
    float ProgressToNextLevel() const;
    // Until the next day begins, no more gold can be found.
    bool HasExceededDailyGoldEarning() const;

private:
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
