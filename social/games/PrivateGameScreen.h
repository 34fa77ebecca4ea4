/*
 * Opens with the id of one private game and shows its times and players according to the game's
 * phase, with coroutines for what the player can do. The game data comes from PrivateGames, so the
 * screen depends on that service's copy being refreshed.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UITimer.h"
#include "engine/core/Flow.h"
#include "social/Friends.h"
#include "social/games/PrivateGames.h"

namespace Orvex {

namespace PlatformAPI {
class LocalizationManager;
}

// One private game, from the invitation to its place in the history. Its phase says what shows and what can
// be done.
class PrivateGameScreen : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& id) override;
    void OnDisable() override { _following.Stop(); }

private:
    struct PhaseRow;
    // PhaseRow is incomplete here and the bound is open, so code that takes the table's size or
    // loops over it has to come after both definitions.
    static const PhaseRow kPhases[];

    Task<> Follow();
    void ShowGame();
    // The game is borrowed. PrivateGames::Refresh drops its old objects, so a caller holds the
    // shared pointer from Find while this runs.
    void ShowTimes(const PrivateGames::Game& game, GamePhase phase);
    void ShowPlayers(const PrivateGames::Game& game, GamePhase phase);
    std::string About(const PrivateGames::Game& game, GamePhase phase, int place) const;
    Task<> Act();
    Task<> Join();
    Task<> Invite();
    Task<> Claim();
    Task<> Leave();

    Slot<Button> _backButton{this, "backButton"}, _prizesButton{this, "prizesButton"},
        _leaveButton{this, "leaveButton"}, _actionButton{this, "actionButton"},
        _rankingButton{this, "rankingButton"}, _goldButton{this, "goldButton"};
    Slot<Label> _name{this, "name"}, _host{this, "host"}, _count{this, "count"}, _length{this, "length"},
        _timeTitle{this, "timeTitle"}, _end{this, "end"}, _silence{this, "silence"};
    Slot<UI::UITimer> _time{this, "time"};
    Slot<Node> _milestoneGroup{this, "milestoneGroup"}, _footer{this, "footer"};
    Slot<Column> _players{this, "players"}, _milestones{this, "milestones"};

    Inject<Friends> _friends;
    Inject<PrivateGameApi> _api;
    Inject<PrivateGames> _games;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<ProfileTextureGenerator> _portraits;
    // An id outlives a refresh, which replaces the game objects; Find gives null once the game is
    // gone.
    std::string _id;
    bool _showsAll = true;  // who played
    Flow _following;
};

}  // namespace Orvex
