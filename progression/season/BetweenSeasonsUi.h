#pragma once

#include "app/screens/Screen.h"
#include "progression/season/ClaimExplorerPointsUi.h"
#include "progression/season/SeasonResults.h"
#include "progression/season/SeasonsEndCeremonyController.h"

namespace Orvex {

class SeasonStarters;
class SeasonUtility;

inline constexpr ScreenId<> kSeasonShare{"SeasonShare"}, kJoinSeasonInventory{"JoinSeasonInventory"},
    kSeasonRewards{"SeasonRewardEarned"};

// A season is over: how it ended, what the player did in it, and the way into the next one. The layout says
// what of that there is.
class BetweenSeasonsUi : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnReturn() override;
    // The map is closed until the player has joined.
    void OnBackKey() override {}

private:
    Task<> Play();
    Task<> Join();
    Task<> ClaimExplorerPoints(std::string season);
    virtual Task<> CountExplorerPoints(std::string season);
    void FollowSeason();
    bool IsFinal() const;

    Slot<CanvasGroup> _results{this, "results"};
    Slot<SeasonsEndCeremonyController> _ceremony{this, "ceremony", Need::Optional};
    Slot<ClaimExplorerPointsUi> _explorerPoints{this, "explorerPoints", Need::Optional};
    Slot<SeasonResults> _own{this, "own", Need::Optional};
    Slot<Label> _title{this, "title"}, _next{this, "next"}, _countdown{this, "countdown"},
        _notice{this, "notice"};
    Slot<Button> _joinButton{this, "joinButton"}, _ceremonyButton{this, "ceremonyButton", Need::Optional},
        _shareButton{this, "shareButton", Need::Optional}, _cardsButton{this, "cardsButton", Need::Optional};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerProfileManager> _gates;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SeasonStarters> _starters;
    Inject<SeasonUtility> _season;
    Task<> _reading;
    bool _isJoining = false;
};

// The first generation of it, without a ceremony.
class BetweenSeasonsUi_V1 : public BetweenSeasonsUi {
public:
    void OnCreate() override;

private:
    Task<> CountExplorerPoints(std::string season) override;
    Slot<ClaimExplorerPointsUi_V1> _places{this, "places"};
};
// For those to whom seasons are not open yet.
class BetweenSeasonsLockedUi : public BetweenSeasonsUi {};

}  // namespace Orvex
