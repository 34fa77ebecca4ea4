/*
 * Asks the server for the contributions to the open settlement and spreads the answer over three
 * lists: council, leaders and history. OnCreate fetches the picture, while OnOpen starts Load,
 * which passes its reply to Setup. Once that reply is in, friends are fetched alongside the player
 * details, and a refresh marks them in rows that already stand. The scroll position alone decides
 * how strongly the small council shows.
 */
#include "settlement/council/MayorLeaderboardUi.h"

#include "engine/core/Log.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/settlements/SettlementApi.h"
#include "services/social/SocialApi.h"
#include "settlement/SettlementSignals.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/council/ContributorRows.h"
#include "settlement/council/SettlementHistory.h"

namespace Orvex {

// The short form is for when the server tells no contributions.
static const ScreenEntry kRow{
    kMayorLeaderboard,
    [](Node& node) -> Screen& {
        if (node.Scope().Get<GameMasterTemplateUpdate>().IsFeatureEnabled(FeatureFlags::MAYOR_LEADERBOARD))
            return node.Add<MayorLeaderboardUi>();
        return node.Add<SettlementHistory>();
    },
    {.behind = Behind::World}};

void MayorLeaderboardUi::OnCreate() {
    CouncilBoard::OnCreate();
    OnTap(_resetButton, [this] { _leaderboardScroll->ScrollToTop(_headerGroup->Transform(), 0.5f); });
    OnTap(_showHistoryButton, [this] { _historyGroup->Show(); });
    OnTap(_closeHistoryButton, [this] { _historyGroup->Hide(); });
    for (Element* later : {&*_historyGroup, &*_noMayorGroup, &*_leadersGroup}) later->Hide();
    LoadPicture();
}

void MayorLeaderboardUi::OnOpen() { Load(); }

void MayorLeaderboardUi::OnBackKey() {
    if (_historyGroup->Host().Active()) return _historyGroup->Hide();
    CouncilBoard::OnBackKey();
}

Task<> MayorLeaderboardUi::Load() {
    // Rows from an earlier opening stay visible while new ones load; only an empty list gets the
    // loading face.
    if (_leaderboardList->Contributions().empty()) _face->ShowLoading();
    const auto reply = co_await _settlements->GetContributions(_model->PoiId());
    if (!reply.Success()) {
        Log::Error("Retrieving contributors failed");
        _face->ShowFailed([this] { Load(); });
        co_return;
    }
    _face->Hide();
    // Not awaited, so a slow friend list doesn't hold up the rows. Setup is awaited because it
    // reads the reply by reference, and the reply lives in this coroutine.
    LoadFriends();
    co_await Setup(*reply);
}

Task<> MayorLeaderboardUi::Setup(const Settlement::GetSettlementContributionsResponseProto& contributions) {
    const bool hasMayor = !contributions.council().empty() && !contributions.leaders().empty();
    _noMayorGroup->Show(!hasMayor);
    _leadersGroup->Show(hasMayor);
    // Used again whenever a list refreshes, perhaps after Setup has ended, so it captures `this`
    // and no locals.
    const auto setup = [this](auto& row, const PlayerContribution& one) { row.Setup(one, IsFriend(one)); };
    _leaderboardList->PopulateAtOnce<MayorLeaderboardEntry>(contributions.leaders(), setup);
    _historyList->PopulateAtOnce<SettlementHistoryEntry>(contributions.history(), setup);
    // Only the council is awaited: ShowCouncil needs its players, which are filled in by then. A
    // player the server didn't return stays null in the vector.
    co_await _councilList->PopulateAtOnce<CouncilEntry>(contributions.council(), setup);
    std::vector<const Core::ClientPlayerProto*> council;
    for (const PlayerContribution& one : _councilList->Contributions()) council.push_back(one.player.get());
    ShowCouncil(council);
}

Task<> MayorLeaderboardUi::LoadFriends() {
    const auto reply = co_await _social->GetCrossGameFriendsList();
    if (!reply || reply->result() != reply->SUCCESS) co_return;  // those that are known remain
    _friendIds.clear();
    for (const auto& friendly : reply->friend_summary()) _friendIds.insert(friendly.player_id());
    for (auto* list : {&_councilList, &_leaderboardList, &_historyList}) (*list)->Refresh();
}

Task<> MayorLeaderboardUi::LoadPicture() {
    const auto reply = co_await _ping->GetMapObjectById(_model->PoiId());
    _poiImage->LoadImage(reply->static_map_entity().image_url());
}

void MayorLeaderboardUi::OnUpdate() {
    CouncilBoard::OnUpdate();
    FollowScroll();
}

// What scrolls away on top comes back small.
void MayorLeaderboardUi::FollowScroll() {
    const float hidden =
        _leaderboardScroll->Content().AsRect()->Height() - _leaderboardScroll->Transform().Height();
    const float gone = (1 - _leaderboardScroll->NormalizedPosition().y) * std::max(hidden, 0.f);
    // Share of the header that has scrolled off. Content 2000 high in a view of 800 hides 1200; at
    // y = 0.9, 120 are gone, and a header of 240 gives 0.5. The lower bounds keep short content at
    // 0 and avoid a division by zero.
    const float share = std::clamp(gone / std::max(_headerGroup->Transform().Height(), 1.f), 0.f, 1.f);
    _councilGroup->Show(share > 0 && _leadersGroup->Host().Active());
    _councilGroup->SetAlpha(share);
}

}  // namespace Orvex
