#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "social/CodeEntry.h"
#include "social/games/FriendPicker.h"
#include "social/games/PrivateGames.h"

namespace Orvex {

namespace PlatformAPI {
class LocalizationManager;
}

// Lists who leads in what.
void ShowMilestones(Column& rows, const PrivateGames& games, const PrivateGames::Game& game,
                    ProfileTextureGenerator& portraits, PlatformAPI::LocalizationManager& texts);

// With its price, if it has one.
std::string JoinText(const PrivateGames& games, const PlatformAPI::LocalizationManager& texts);

// Who came in there, from 0.
void ShowPlace(PersonRow& row, const PrivateGames& games, const PrivateGames::Game& game, int place,
               ProfileTextureGenerator& portraits, PlatformAPI::LocalizationManager& texts);

// A game by its code. Tells the id of the one that was joined; empty for none.
class JoinPrivateGame : public Dialog {
public:
    Task<std::string> Run();

private:
    Task<> Join(std::string code);

    Slot<Label> _slots{this, "slots"};
    Slot<CodeEntry> _entry{this, "entry"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<PrivateGameApi> _api;
    Inject<PrivateGames> _games;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::string _joined;
    bool _isIn = false;
};

// The code of a new game, to pass on.
class PrivateGameCode : public Dialog {
public:
    Task<> Run(std::string code);

private:
    Slot<Label> _code{this, "code"};
    Slot<Button> _copyButton{this, "copyButton"}, _closeButton{this, "closeButton"};
    Inject<Device> _device;
};

// Friends who neither play nor are invited yet.
class InviteToPrivateGame : public Dialog {
public:
    Task<> Run(std::string gameId);

private:
    Slot<Label> _code{this, "code"}, _count{this, "count"}, _silence{this, "silence"};
    Slot<FriendPicker> _friends{this, "friends"};
    Slot<Button> _copyButton{this, "copyButton"}, _closeButton{this, "closeButton"},
        _inviteButton{this, "inviteButton"};
    Inject<Device> _device;
    Inject<PrivateGameApi> _api;
    Inject<PrivateGames> _games;
};

// What can be won.
class PrivateGamePrizes : public Dialog {
public:
    Task<> Run(int winnerGold, int winnerCards, int otherGold, int otherCards);

private:
    Slot<Label> _winnerGold{this, "winnerGold"}, _winnerCards{this, "winnerCards"},
        _otherGold{this, "otherGold"}, _otherCards{this, "otherCards"};
    Slot<Button> _closeButton{this, "closeButton"};
};

// How a game has ended, and the player's reward.
class PrivateGameResults : public Dialog {
public:
    Task<> Run(std::string gameId);

private:
    Slot<Label> _title{this, "title"};
    Slot<PersonRow> _winner{this, "winner"}, _me{this, "me"};
    Slot<Column> _milestones{this, "milestones"};
    Slot<Button> _claimButton{this, "claimButton"}, _closeButton{this, "closeButton"};
    Inject<Deals> _deals;
    Inject<PrivateGameApi> _api;
    Inject<PrivateGames> _games;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<ProfileTextureGenerator> _portraits;
};

}  // namespace Orvex
