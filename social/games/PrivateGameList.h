/*
 * Declares the screen that lists the player's private games, together with its rows for current
 * games, past games and the daily quest. The rows are filled by their Show methods and hold no
 * game themselves, so the screen passes the data in at each redraw. Its refresh loop runs from
 * OnEnable to OnDisable.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/FoldButton.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/SwipeAway.h"
#include "app/widgets/UITimer.h"
#include "engine/core/Flow.h"
#include "social/games/PrivateGames.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryApi;

namespace PlatformAPI {
class LocalizationManager;
}

// One game that isn't over.
class PrivateGameRow : public Component {
public:
    // Drops the handlers on face and on Swipe(), so the caller has to add its own after each call.
    void Show(const PrivateGames::Game& game);

    // The component is added to the face at the first call and found again at later ones.
    SwipeAway& Swipe() { return face->Host().GetOrAdd<SwipeAway>(); }

    Slot<Button> face{this, "face"};

private:
    std::string About(const PrivateGames::Game& game, GamePhase phase) const;

    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _name{this, "name"}, _note{this, "note"};
    Slot<UI::UITimer> _time{this, "time"};
    Inject<PrivateGames> _games;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// How a game has ended: who won it, and where the player came in.
class PastGameRow : public Component {
public:
    // The game must have a record of the player. Handlers on Clicked are dropped, so they have to
    // be added afterwards.
    void Show(const PrivateGames::Game& game, ProfileTextureGenerator& portraits);

    // Runs for a tap on the row itself, on the winner or on the player.
    HandlerList<> Clicked;

private:
    Slot<Button> _face{this, "face"};
    Slot<Label> _name{this, "name"};
    Slot<PersonRow> _winner{this, "winner"}, _me{this, "me"};
    Inject<PrivateGames> _games;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// Today's quest and how far the player is in it: a dot for each step, or a bar for many.
class DailyQuestRow : public Component {
public:
    void Show(const std::string& text, const Quest::QuestObjectiveProto& objective);

private:
    // The highest goal that is still drawn as dots.
    static constexpr int kMostDots = 15;
    Slot<Label> _text{this, "text"}, _task{this, "task"}, _count{this, "count"};
    Slot<Row> _dots{this, "dots"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Picture> _check{this, "check"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// All private games of the player, and the ways into another one.
class PrivateGameList : public Screen {
public:
    void OnCreate() override;
    // Starts with a refresh at once, so a player who returns doesn't wait out the pause.
    void OnEnable() override { _following = Follow(); }
    void OnDisable() override { _following.Stop(); }

private:
    Task<> Follow();
    // Null if no daily quest is held whose time is still running.
    const Inventory::QuestStatusProto* TodaysQuest() const;
    Task<> AcceptDailyQuest();
    void ShowDailyQuest();
    void ShowGames();
    void ShowWaysIn();
    Task<> ShowResults();
    Task<> Decline(std::string id);

    Slot<Button> _backButton{this, "backButton"}, _goldButton{this, "goldButton"},
        _createButton{this, "createButton"}, _codeButton{this, "codeButton"};
    Slot<FoldButton> _invitationsButton{this, "invitationsButton"}, _gamesButton{this, "gamesButton"};
    Slot<Node> _questGroup{this, "questGroup"}, _invitationGroup{this, "invitationGroup"},
        _gameGroup{this, "gameGroup"}, _pastGroup{this, "pastGroup"};
    Slot<DailyQuestRow> _quest{this, "quest"};
    Slot<Label> _invitationCount{this, "invitationCount"}, _gameCount{this, "gameCount"},
        _price{this, "price"}, _hint{this, "hint"};
    Slot<Column> _invitations{this, "invitations"}, _running{this, "running"}, _past{this, "past"};
    Slot<ListFace> _face{this, "face"};
    // Inactive until the first list has been drawn.
    Slot<Node> _content{this, "content"};

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<Deals> _deals;
    Inject<InventoryApi> _quests;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PrivateGameApi> _api;
    Inject<PrivateGames> _games;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<ProfileTextureGenerator> _portraits;
    Flow _following;
    // Kept as a member so that the request outlives the swipe handler, and so that a second swipe
    // can see it is still running.
    Task<> _declining;
    // Isn't reset when the screen is disabled, so results and the daily quest are looked at once
    // in the life of this object.
    bool _hasLooked = false;
};

}  // namespace Orvex
