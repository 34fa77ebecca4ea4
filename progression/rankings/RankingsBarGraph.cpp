#include "progression/rankings/RankingsBarGraph.h"

#include "engine/device/StoredSettings.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/progression/Season.pb.h"
#include "runtime/text/FirstChar.h"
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
    ScoreResponse& scores = _playerApi->GetFactionScores(where, regionId, seasonId);
    _shown = &scores;
    scores.Updated.Add(*this, &RankingsBarGraph::Show);
    Show(scores);
}

void RankingsBarGraph::Show(const ScoreResponse& scores) {
    if (&scores != _shown) return;  // of another place
    std::map<std::string, int64_t> points;
    auto& settings = Scope().Get<StoredSettings>();
    for (const auto& [faction, score] : Standings(scores).places) {
        const std::string& name = FactionColor_Name(faction);
        points[name] = score;
        settings.SetInt("LastRank" + Utils::FirstCharTitleCase(name) + "Preference",
                        int(std::min<int64_t>(score, std::numeric_limits<int>::max())));
    }
    _graph->RefreshLeaderBoards(points);
}

}  // namespace Orvex
