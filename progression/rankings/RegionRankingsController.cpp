#include "progression/rankings/RegionRankingsController.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/RegionMapApi.h"
#include "services/player/PlayerApi.h"
#include "services/player/Standings.h"
#include "services/season/SeasonUtility.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<RegionRankingsController> kRow{kSeasonStatus, {.title = "Season", .icon = "podium"}};

void RegionRankingsController::OnCreate() {
    OnTap(_backButton, &RegionRankingsController::GoBack);
    _localToggle->SetOnWithoutNotify(true);
    _globalToggle->Changed.Add(*this, [this](bool isOn) { ShowPage(isOn); });
}

void RegionRankingsController::OnOpen(const std::string&) {
    _countdown->SetTimerExpiration(_season->Current().end_time());
    ShowPage(_globalToggle->IsOn());
    LoadPoints();
}

void RegionRankingsController::ShowPage(bool isGlobal) {
    _globe->Show(isGlobal);
    _region->Show(!isGlobal);
    _loading.Stop();
    if (isGlobal)
        Follow(_players->GetFactionScores(LeaderboardRankingType::Global, "", _season->Current().id()));
    else
        _loading = LoadRegion();
}

Task<> RegionRankingsController::LoadRegion() {
    _region->SetTextKey("Looking around ...");
    co_await Until([this] { return _regions->Nearest() != nullptr; });
    const auto region = _regions->Nearest();
    _region->SetText(region->chat_poi_name());
    Follow(_players->GetFactionScores(LeaderboardRankingType::Local, region->region_id(),
                                      _season->Current().id()));
}

void RegionRankingsController::Follow(ScoreResponse& scores) {
    _shown = scores.RegionId;
    scores.Updated.Add(*this, &RegionRankingsController::ShowScores);
    ShowScores(scores);
}

void RegionRankingsController::ShowScores(const ScoreResponse& scores) {
    if (scores.RegionId != _shown) return;
    const Standings standings(scores);
    std::map<std::string, int64_t> points;
    for (const auto& [faction, score] : standings.places) points[FactionColor_Name(faction)] = score;
    _standings->RefreshLeaderBoards(points);
    const std::string leader = _texts->GetTeamNameByColor(standings.places[0].faction);
    _leader->SetText(standings.Leader()
                         ? _texts->Format("{0} are ahead by {1}", leader, Format("{0:N0}", standings.Lead()))
                         : _texts->Text("Nobody is ahead"));
}

Task<> RegionRankingsController::LoadPoints() {
    const auto reply = co_await _players->GetPlayerScoreByType(_season->Current().id());
    const auto found = reply->player_scores().find("VP_GAINED");
    if (reply.Success())
        _points->SetText(Format("{0:N0}", found == reply->player_scores().end() ? 0 : found->second));
}

}  // namespace Orvex
