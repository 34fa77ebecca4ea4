/*
 * Declares a screen whose rows, friend marks and fading council are fed by separate requests and
 * by the scroll position. Load runs at each opening and hands over to Setup and LoadFriends, while
 * LoadPicture runs once at creation. The three lists own the contributions, and _friendIds is
 * shared by their rows.
 */
#pragma once

#include "app/widgets/ListFace.h"
#include "app/widgets/UrlImageLoader.h"
#include "protocol/Forward.h"
#include "settlement/council/CouncilBoard.h"
#include "settlement/council/PlayerContributionList.h"

namespace Orvex {

class PingApi;
class SettlementApi;
class SettlementModel;
class SocialApi;

// The mayor and the council of the open settlement, who gave most, and what was given last: all as the server
// ranks them.
class MayorLeaderboardUi : public CouncilBoard {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnBackKey() override;
    void OnUpdate() override;

private:
    Task<> Load();
    // Takes the reply by reference, so the caller must keep it alive until the task is done.
    Task<> Setup(const Settlement::GetSettlementContributionsResponseProto& contributions);
    Task<> LoadFriends();
    Task<> LoadPicture();
    bool IsFriend(const PlayerContribution& one) const { return _friendIds.contains(one.record.player_id()); }
    void FollowScroll();

    Slot<Button> _resetButton{this, "resetButton"}, _showHistoryButton{this, "showHistoryButton"},
        _closeHistoryButton{this, "closeHistoryButton"};
    Slot<Element> _historyGroup{this, "historyGroup"}, _noMayorGroup{this, "noMayorGroup"},
        _leadersGroup{this, "leadersGroup"};
    Slot<ListFace> _face{this, "face"};
    Slot<ScrollView> _leaderboardScroll{this, "leaderboardScroll"};
    Slot<Element> _headerGroup{this, "headerGroup"};
    Slot<CanvasGroup> _councilGroup{this, "councilGroup"};  // the council again, once the banners are gone
    Slot<UI::UrlImageLoader> _poiImage{this, "poiImage"};
    Slot<PlayerContributionList> _councilList{this, "councilList"}, _leaderboardList{this, "leaderboardList"},
        _historyList{this, "historyList"};

    Inject<SettlementModel> _model;
    Inject<SettlementApi> _settlements;
    Inject<SocialApi> _social;
    Inject<PingApi> _ping;
    // Replaced as a whole by a successful LoadFriends and left alone by a failed one. Empty before
    // the first success, so nobody counts as a friend until then.
    std::set<std::string> _friendIds;
};

}  // namespace Orvex
