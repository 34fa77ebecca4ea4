#pragma once

#include "app/widgets/FactionVisuals.h"
#include "settlement/council/PlayerContributionList.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardApi;

// Somebody who has given something. A tap opens "PlayerInfo" with them, where there is such a screen.
class ContributorRow : public Component {
public:
    void OnCreate() override;

protected:
    void ShowPlayer(const PlayerContribution& contribution, bool isFriend);

private:
    void ShowUser();

    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Picture> _friendIcon{this, "friendIcon"};
    Slot<Label> _name{this, "name"};
    Slot<Button> _profileButton{this, "profileButton"};
    Slot<CanvasGroup> _profileGroup{this, "profileGroup"};
    std::shared_ptr<const Core::ClientPlayerProto> _player;
};

// One who has given much, at the place that the server says.
class MayorLeaderboardEntry : public ContributorRow {
public:
    void Setup(const PlayerContribution& contribution, bool isFriend);

private:
    Slot<Label> _place{this, "place"}, _contributions{this, "contributions"};
};

// The same for the council, with what they are in it.
class CouncilEntry : public MayorLeaderboardEntry {
public:
    void Setup(const PlayerContribution& contribution, bool isFriend);

private:
    Slot<Element> _mayorTag{this, "mayorTag"}, _councilTag{this, "councilTag"};
};

// What somebody did, and when.
class SettlementHistoryEntry : public ContributorRow {
public:
    void Setup(const PlayerContribution& contribution, bool isFriend);

private:
    std::string Action(const Leaderboard::PlayerContributionProto& record) const;

    Slot<Label> _time{this, "time"}, _action{this, "action"}, _vp{this, "vp"};
    Inject<CardApi> _cards;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
