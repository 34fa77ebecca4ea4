#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class MapMoments;
class PlayerInventoryUpdate;
class ScreenHistoryManager;
class SeasonUtility;

inline constexpr ScreenId<> kBetweenSeasons{"BetweenSeasons"};

// Leads the player from one season into the next, and gives them what the last one brought.
class SeasonStatusController : public Service {
public:
    void OnCreate() override;

    // Fabled Harvests that ended without the player, and what they have brought.
    Task<> CollectUnresolvedFabledHarvests();

private:
    bool IsOver() const;
    Task<> WatchWorkshop();
    Task<> BetweenSeasons();
    Task<> CollectReward();

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<MapMoments> _moments;
    Inject<ScreenHistoryManager> _history;
    Inject<SeasonUtility> _season;
};

}  // namespace Orvex
