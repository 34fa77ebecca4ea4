#pragma once

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;
class PlayerProfileManager;
struct Medal;
struct ScoreTypeMappings;

// What the last day has left for the player: a medal for it, and a gift for today.
class DailyRecapUtility : public Service {
public:
    // Not on the player's first day.
    bool IsDailyRecapAvailable() const;
    bool IsMedalDue() const;
    bool IsMedalTaken() const;
    bool IsGiftDue() const;
    // What was done then; null for nothing.
    const Inventory::DailyStatsProto* Yesterday() const;
    Medal YesterdaysMedal() const;

private:
    int64_t LastReset() const;

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<ScoreTypeMappings> _scores;
};

}  // namespace Orvex
