#include "progression/rankings/RankingsBarGraph.h"

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/progression/Season.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/Standings.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

void RankingsBarGraph::Follow(LeaderboardRankingType where, std::string regionId, std::string seasonId) {
    if (where == LeaderboardRankingType::Home)
        regionId = _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    if (seasonId.empty()) seasonId = _season->Current().id();
    _shown = nullptr;
    if (where != LeaderboardRankingType::Global && regionId.empty()) return _graph->DisplayLockedResult();
    ScoreResponse& scores = _players->GetFactionScores(where, regionId, seasonId);
    _shown = &scores;
    scores.Updated.Add(*this, &RankingsBarGraph::Show);
    Show(scores);
}

void RankingsBarGraph::Show(const ScoreResponse& scores) {
    if (&scores != _shown) return;  // of another place
    std::map<std::string, int64_t> points;
    for (const auto& [faction, score] : Standings(scores).places) points[FactionColor_Name(faction)] = score;
    _graph->RefreshLeaderBoards(points);
}

}  // namespace Orvex
