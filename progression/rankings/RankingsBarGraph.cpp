/*
 * Draws the scores of the factions as bars and keeps them up to date. Follow stores what to show
 * and Refresh asks for those scores, subscribes to their news and draws what is there at once.
 * Each drawing also stores the scores in the settings of the device.
 */
#include "progression/rankings/RankingsBarGraph.h"

#include "engine/device/StoredSettings.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/progression/Season.pb.h"
#include "runtime/text/FirstChar.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/Standings.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

// What the player does counts for the season that runs.
void RankingsBarGraph::OnEnable() {
    On<PlayerStatsUpdatedSignal>([this] {
        // Before the first Follow there is no _where, and Refresh dereferences it.
        if (_where && _seasonId.empty()) Refresh();
    });
}

void RankingsBarGraph::Follow(LeaderboardRankingType where, std::string regionId, std::string seasonId) {
    _where = where;
    _regionId = std::move(regionId);
    _seasonId = std::move(seasonId);
    Refresh();
}

void RankingsBarGraph::Refresh() {
    // Ends the subscription to the scores followed before, which would otherwise go on drawing
    // over the new ones.
    _scores.EndOwned();
    const std::string region = _where == LeaderboardRankingType::Home
                                   ? _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id()
                                   : _regionId;
    // Only the world can do without a region; a player who has no home yet sees the locked graph.
    if (_where != LeaderboardRankingType::Global && region.empty()) return _graph->DisplayLockedResult();
    ScoreResponse& scores = _playerApi->GetFactionScores(
        *_where, region, _seasonId.empty() ? _season->Current().id() : _seasonId);
    scores.Updated.Add(_scores, [this](const ScoreResponse& news) { Show(news); });
    Show(scores);
}

void RankingsBarGraph::Show(const ScoreResponse& scores) {
    std::map<std::string, int64_t> points;
    auto& settings = Scope().Get<StoredSettings>();
    for (const auto& [faction, score] : Standings(scores).places) {
        const std::string& name = FactionColor_Name(faction);
        points[name] = score;
        // The setting holds an int, so 3000000000 points are stored as 2147483647, while the bars
        // get the full number.
        settings.SetInt("LastRank" + Utils::FirstCharTitleCase(name) + "Preference",
                        int(std::min<int64_t>(score, std::numeric_limits<int>::max())));
    }
    _graph->RefreshLeaderBoards(points);
}

}  // namespace Orvex
