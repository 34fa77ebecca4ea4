/*
 * Fills the list of private games and keeps it fresh while the screen is enabled. Follow refreshes
 * in a loop, and PrivateGamesChanged makes ShowGames sort the games into invitations, running and
 * past ones and redraw the rows, the counts and the ways into another game. Once per screen,
 * Follow also shows one unclaimed result and then accepts a daily quest if none is running. Row
 * handlers carry the id of their game and open its screen with it.
 */
#include "social/games/PrivateGameList.h"

#include "app/localization/LocalizationManager.h"
#include "avatar/ProfileTextureGenerator.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "quests/QuestObjectives.h"
#include "quests/sidebar/QuestBubbles.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/social/PrivateGameApi.h"
#include "social/games/PrivateGameDialogs.h"

namespace Orvex {

static const ShownBy<PrivateGameList> kRow{kPrivateGames, {.title = "Private games", .icon = "trophy"}};

void PrivateGameRow::Show(const PrivateGames::Game& game) {
    const GamePhase phase = _games->PhaseOf(game);
    const int64_t now = Utils::Epoch::CurrentLong();
    // Decided by the clock and not by the phase, since an invitation can be for a game that has
    // begun. With a start of 1000 and an end of 5000, the timer runs to 1000 at 999 and to 5000
    // from 1000 on.
    const bool hasBegun = game.start_time() <= now;
    _icon->SetIcon(phase == GamePhase::Invited ? "mail" : "trophy");
    _name->SetText(game.name());
    _note->SetText(About(game, phase));
    _time->SetPrefix(hasBegun ? "Ends in" : "Starts in");
    _time->SetTimerExpiration(hasBegun ? game.end_time() : game.start_time());
    // A row may have shown another game before. Its swipe and its old handlers have to go, or a
    // tap would also open the earlier game.
    Swipe().Reset();
    Swipe().Swiped.Clear();
    face->Clicked.Clear();
}

std::string PrivateGameRow::About(const PrivateGames::Game& game, GamePhase phase) const {
    // Is -1 for somebody without a record, as one who is merely invited may be.
    const int place = PlaceOf(game, _games->Me());
    const int players = game.sorted_player_records_size();
    if (phase == GamePhase::Invited)
        return _texts->Format("From {0}, {1} invited", _games->PersonOf(game.created_by()).name,
                              game.invited_players_size());
    if (phase == GamePhase::Pending || place < 0)
        return players == 1 ? _texts->GetTextByKey("1 player") : _texts->Format("{0} players", players);
    // The check above has sent away a place below 0, so the index is valid here.
    return _texts->Format("Place {0}, {1}", place + 1, _games->PointsText(game.sorted_player_records(place)));
}

void PastGameRow::Show(const PrivateGames::Game& game, ProfileTextureGenerator& portraits) {
    _name->SetText(game.name());
    // Record 0 exists because the game must have a record of the player: ShowGames leaves out
    // ended games without one.
    ShowPlace(*_winner, *_games, game, 0, portraits, *_texts);
    ShowPlace(*_me, *_games, game, PlaceOf(game, _games->Me()), portraits, *_texts);
    Clicked.Clear();
    _face->Clicked.Clear();
    // The winner's and the player's rows have buttons of their own that cover parts of this one,
    // so all three pass their taps to the same Clicked.
    for (Slot<Button>* button : {&_face, &_winner->face, &_me->face}) {
        if (button != &_face) (*button)->SetStyle("option");
        (*button)->Clicked.Add(*this, [this] { Clicked.Run(); });
    }
}

void DailyQuestRow::Show(const std::string& text, const Quest::QuestObjectiveProto& objective) {
    const auto [done, goal] = ProgressOf(objective);
    _text->SetText(text);
    _task->SetText(TextOf(*_texts, objective));
    _count->SetText(CountText(objective));
    _check->Show(done >= goal);
    // A goal of 15 still gets dots, a goal of 16 gets the bar.
    _dots->Show(goal <= kMostDots);
    _progress->Show(goal > kMostDots);
    _progress->SetValue(ProgressOf(objective).Fraction());
    // The clamp comes before the cast, because a negative goal would turn into a huge size_t. With
    // 3 done of 5, the dots 0 to 2 are lit.
    _dots->Show<Panel>(size_t(std::clamp(goal, 0, kMostDots)),
                       [done](Panel& dot, size_t i) { dot.SetStyle(int(i) < done ? "dot dotLit" : "dot"); });
}

void PrivateGameList::OnCreate() {
    _portraits = Host().Create<ProfileTextureGenerator>();
    OnTap(_backButton, &PrivateGameList::GoBack);
    OnTap(_goldButton, [this] { Open(kIapShop, {}); });
    OnTap(_createButton, [this] { Open(kCreatePrivateGame); });
    OnTap(_codeButton, [this]() -> Task<> {
        // The id is empty if the player closed the dialog without joining, and then the list stays
        // open.
        const std::string id = co_await Ask<JoinPrivateGame>(*this);
        if (!id.empty()) Open(kPrivateGame, id);
    });
    _invitationsButton->SetUp(*_invitations);
    _gamesButton->SetUp(*_running);
    On<PrivateGamesChanged>([this] { ShowGames(); });
    _questGroup->SetActive(false);
    // Hidden until ShowGames has something to show. Follow takes this state as the sign of whether
    // a list is already on screen.
    _content->SetActive(false);
    _face->ShowLoading();
}

Task<> PrivateGameList::Follow() {
    constexpr double kPause = 10;
    for (;;) {
        const bool isHeard = co_await _games->Refresh();
        // With nothing on screen yet, a failure ends the loop and the retry starts a new one. Once
        // a list is shown, a failed refresh leaves it standing and the loop goes on.
        if (!isHeard && !_content->Active()) co_return _face->ShowFailed([this] { _following = Follow(); });
        ShowDailyQuest();
        // The flag is set before the waits below, so being disabled during one of them doesn't
        // bring the results up again when the screen returns.
        if (!std::exchange(_hasLooked, true)) {
            co_await ShowResults();
            co_await AcceptDailyQuest();
        }
        co_await Seconds(kPause);
    }
}

// --- Today's quest

// Yesterday's may still wait for its reward.
const Inventory::QuestStatusProto* PrivateGameList::TodaysQuest() const {
    // The end of a daily quest depends on this hour as well as on when the quest was started, so a
    // quest counts as today's until that end has passed.
    const int resetHour = int(_gameMaster->PlayerProperties().daily_stats_starting_hour());
    for (const auto& status : _inventory->Held().All<Inventory::QuestStatusProto>())
        if (status.has_daily() &&
            QuestBubbles::DailyEnd(status.start_time(), resetHour) > Utils::Epoch::CurrentLong())
            return &status;
    return nullptr;
}

// Whoever has none yet gets one.
Task<> PrivateGameList::AcceptDailyQuest() {
    if (TodaysQuest()) co_return;
    const auto reply = co_await UntilAnswered(*this, [this] { return _quests->AcceptDailyQuest(); });
    co_await _deals->Follow(reply);
    // Follow drew the quest before this one was accepted, so it is drawn again.
    ShowDailyQuest();
}

void PrivateGameList::ShowDailyQuest() {
    const auto* status = TodaysQuest();
    const auto* quest = status ? FindById(_quests->QuestList->quests(), status->id()) : nullptr;
    // The row shows the first objective, so a quest without objectives hides the group just like a
    // missing one.
    _questGroup->SetActive(quest && status->objectives_size() > 0);
    if (!_questGroup->Active()) return;
    _quest->Show(_texts->GetTextByKey(quest->description_loc_key(), quest->description()),
                 status->objectives(0));
}

// --- Games

void PrivateGameList::ShowGames() {
    // These pointers are borrowed from _games->All() and used within this call; handlers that run
    // later take a copy of the id instead.
    std::vector<const PrivateGames::Game*> invitations, running, past;
    for (const auto& game : _games->All()) {
        // Games that are pending and games that are running share one group; the row's timer tells
        // them apart.
        const GamePhase phase = _games->PhaseOf(*game);
        if (phase == GamePhase::Ended && PlaceOf(*game, _games->Me()) < 0) continue;  // never answered
        (phase == GamePhase::Invited ? invitations
         : phase == GamePhase::Ended ? past
                                     : running)
            .push_back(game.get());
    }
    _face->Hide();
    _content->SetActive(true);
    _hint->Show(_games->All().empty());
    const auto show = [this](Slot<Node>& group, Slot<Column>& rows, const auto& games) {
        group->SetActive(!games.empty());
        rows->Show<PrivateGameRow>(games.size(), [&](PrivateGameRow& row, size_t i) {
            row.Show(*games[i]);
            const std::string id = games[i]->id();
            row.face->Clicked.Add(*this, [this, id] { Open(kPrivateGame, id); });
            // Swiping away is for invitations. The address tells which group is being filled,
            // because rows refers to the member itself.
            if (&rows != &_invitations) return;
            row.Swipe().Swiped.Add(*this, [this, &row, id] {
                // One decline at a time: a second swipe is ignored, since assigning to _declining
                // would replace the task that still runs. The check comes before Leave so that an
                // ignored row stays.
                if (_declining.Running()) return;
                row.Swipe().Leave();
                _declining = Decline(id);
            });
        });
    };
    show(_invitationGroup, _invitations, invitations);
    show(_gameGroup, _running, running);
    _pastGroup->SetActive(!past.empty());
    _past->Show<PastGameRow>(past.size(), [&](PastGameRow& row, size_t i) {
        row.Show(*past[i], *_portraits);
        row.Clicked.Add(*this, [this, id = past[i]->id()] { Open(kPrivateGame, id); });
    });
    _invitationCount->SetText(std::to_string(invitations.size()));
    _gameCount->SetText(std::to_string(running.size()) + "/" + std::to_string(kMostPrivateGames));
    ShowWaysIn();
}

void PrivateGameList::ShowWaysIn() {
    // A new game needs both the means to pay and enough of the season left, while joining by code
    // depends on payment alone.
    const bool isLate = _games->IsOutOfSeason(), canPay = _games->CanPay();
    _goldButton->SetText(NumberText(_games->Gold()));
    _createButton->SetInteractable(canPay && !isLate);
    _codeButton->SetInteractable(canPay);
    _price->SetStyle(canPay ? "small center muted" : "small center lacks");
    // The season's end takes precedence over the price, because paying wouldn't help then.
    _price->SetText(isLate ? _texts->GetTextByKey("This season ends too soon for a new game.")
                    : _games->Price()
                        ? _texts->Format("Another game costs {0} <sprite name=\"coin\">.", _games->Price())
                        : _texts->GetTextByKey("One game at a time is free."));
}

// The row comes back if the server refuses.
Task<> PrivateGameList::Decline(std::string id) {
    // Declining uses the same call as leaving. The id is a parameter by value, so it lives in the
    // coroutine while the lambda refers to it.
    const auto leave = [&] { return _api->LeavePrivateGame(id); };
    co_await _games->Make(leave);
}

// One at a time: the next when the player comes again.
Task<> PrivateGameList::ShowResults() {
    for (const auto& game : _games->All())
        if (_games->IsUnclaimed(*game)) {
            // Follow waits here until the dialog is closed. Returning right afterwards also keeps
            // the loop from going on over a list that may have changed during the wait.
            co_await Ask<PrivateGameResults>(*this, game->id());
            co_return;
        }
}

}  // namespace Orvex
