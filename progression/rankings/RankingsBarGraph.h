#pragma once

#include "app/widgets/BarGraph.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

class PlayerInventoryUpdate;
class SeasonUtility;

// How the factions stand, as bars that follow the scores by themselves.
class RankingsBarGraph : public Component {
public:
    // In the whole world, in one region, or in the player's own. Without a season the one that runs.
    void Follow(LeaderboardRankingType where, std::string regionId = "", std::string seasonId = "");

    void OnEnable() override;

private:
    void Refresh();
    void Show(const ScoreResponse& scores);

    Slot<BarGraph> _graph{this, "graph"};
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SeasonUtility> _season;
    std::optional<LeaderboardRankingType> _where;
    std::string _regionId, _seasonId;
    Owner _scores;
};

}  // namespace Orvex
