/*
 * Shows one private game, found by its id, and offers what the player can do in its present phase.
 * ShowGame redraws everything from the current state of the games; it runs on opening, on
 * PrivateGamesChanged and after the friends were refreshed. The table kPhases ties each phase to
 * its button texts and its action, and Act looks the phase up again when the button is tapped.
 */
#include "social/games/PrivateGameScreen.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "avatar/AvatarSignals.h"
#include "avatar/ProfileTextureGenerator.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "engine/text/Format.h"
#include "protocol/quests/EventRpc.pb.h"
#include "runtime/Epoch.h"
#include "services/social/PrivateGameApi.h"
#include "social/games/PrivateGameDialogs.h"

namespace Orvex {

using Utils::Epoch;

static const ShownBy<PrivateGameScreen> kRow{kPrivateGame};

// By GamePhase.
struct PrivateGameScreen::PhaseRow {
    const char *action, *leave;
    Task<> (PrivateGameScreen::*act)();
};
// Indexed by the enum's value, so the rows must keep the order Invited, Pending, Running, Ended.
// The first action is empty because ShowGame writes the join text with its price there, and the
// last leave text because that button is hidden once the game is over.
const PrivateGameScreen::PhaseRow PrivateGameScreen::kPhases[] = {
    {"", "Decline", &PrivateGameScreen::Join},
    {"Invite friends", "Leave the game", &PrivateGameScreen::Invite},
    {"Invite friends", "Leave the game", &PrivateGameScreen::Invite},
    {"Take reward", "", &PrivateGameScreen::Claim},
};

void PrivateGameScreen::OnCreate() {
    _portraits = Host().Create<ProfileTextureGenerator>();
    OnTap(_backButton, &PrivateGameScreen::GoBack);
    OnTap(_goldButton, [this] { Open(kIapShop, {}); });
    OnTap(_prizesButton, [this] { return Ask<PrivateGamePrizes>(*this, 50, 5, 0, 1); });
    OnTap(_actionButton, &PrivateGameScreen::Act);
    OnTap(_leaveButton, &PrivateGameScreen::Leave);
    OnTap(_rankingButton, [this] {
        _showsAll = !_showsAll;
        ShowGame();
    });
    On<PrivateGamesChanged>([this] { ShowGame(); });
}

void PrivateGameScreen::OnOpen(const std::string& id) {
    // Must be set before ShowGame, which looks the game up by it.
    _id = id;
    _silence->Hide();
    _showsAll = true;
    // Draws what is already known, so the player needn't wait for the first refresh.
    ShowGame();
    _following = Follow();
}

Task<> PrivateGameScreen::Follow() {
    constexpr double kPause = 10;
    // The rows show hearts for friends, so they are drawn again once the friends have been asked
    // for.
    co_await _friends->Refresh();
    ShowGame();
    for (;;) {
        co_await Seconds(kPause);
        // Nothing is drawn here: changed games arrive through PrivateGamesChanged.
        co_await _games->Refresh();
    }
}

void PrivateGameScreen::ShowGame() {
    const auto game = _games->Find(_id);
    // A game that is gone leaves the screen as it was; Leave checks for that itself and goes back.
    if (!game) return;
    const GamePhase phase = _games->PhaseOf(*game);
    const bool isMine = game->created_by() == _games->Me(), isEnded = phase == GamePhase::Ended;
    const Acquaintance& host = _games->PersonOf(game->created_by());
    _name->SetText(game->name());
    _host->Show(!host.name.empty());
    _host->SetText(host.name);
    _count->SetIcon(phase == GamePhase::Invited ? "mail" : "people");
    // An invitation shows how many are invited out of the most allowed, such as 3/8; later phases
    // count the players' records.
    _count->SetText(phase == GamePhase::Invited
                        ? Format("{0}/{1}", game->invited_players_size(), game->max_players())
                        : std::to_string(game->sorted_player_records_size()));
    ShowTimes(*game, phase);
    ShowPlayers(*game, phase);
    _milestoneGroup->SetActive(isEnded && !game->sorted_player_records().empty());
    if (isEnded) ShowMilestones(*_milestones, *_games, *game, *_portraits, *_texts);

    const PhaseRow& row = kPhases[size_t(phase)];
    // Anyone invited may join and a finished game offers its unclaimed reward, but in between the
    // button is for inviting, which is left to the game's creator.
    const bool canAct = phase == GamePhase::Invited || (isEnded ? _games->IsUnclaimed(*game) : isMine);
    // The footer disappears for an ended game without a reward to take, where neither button would
    // be left.
    _footer->SetActive(canAct || !isEnded);
    _actionButton->Show(canAct);
    _goldButton->Show(phase == GamePhase::Invited && _games->Price() > 0);
    _goldButton->SetText(NumberText(_games->Gold()));
    if (phase == GamePhase::Invited)
        _actionButton->SetText(JoinText(*_games, *_texts));
    else
        _actionButton->SetTextKey(row.action);
    // Payment matters for joining alone; inviting and claiming stay possible without gold.
    _actionButton->SetInteractable(phase != GamePhase::Invited || _games->CanPay());
    _leaveButton->Show(!isEnded);
    _leaveButton->SetTextKey(row.leave);
    _prizesButton->Show(!isEnded);
}

void PrivateGameScreen::ShowTimes(const PrivateGames::Game& game, GamePhase phase) {
    // The phase alone isn't enough, since Invited covers games before and after their start.
    const bool hasBegun = game.start_time() <= Epoch::CurrentLong();
    const std::chrono::seconds length(game.end_time() - game.start_time());
    _timeTitle->SetTextKey(phase == GamePhase::Ended ? "Over" : hasBegun ? "Ends in" : "Starts in");
    _time->Show(phase != GamePhase::Ended);
    if (phase != GamePhase::Ended) _time->SetTimerExpiration(hasBegun ? game.end_time() : game.start_time());
    _length->SetText(_texts->FormatTime(length.count()));
    _end->SetText(_texts->Format("Until {0}", _games->MomentText(game.end_time())));
}

void PrivateGameScreen::ShowPlayers(const PrivateGames::Game& game, GamePhase phase) {
    const auto& records = game.sorted_player_records();
    // With a single record there is nothing to fold away.
    _rankingButton->Show(phase == GamePhase::Ended && records.size() > 1);
    _rankingButton->SetTextKey(_showsAll ? "HIDE LEADERBOARD" : "SHOW LEADERBOARD");
    // The winner stays.
    const int count = phase == GamePhase::Ended && !_showsAll ? std::min(records.size(), 1) : records.size();
    _players->Show<PersonRow>(size_t(count), [&](PersonRow& row, size_t i) {
        const std::string& id = records[int(i)].player_id();
        row.Show(_games->PersonOf(id), *_portraits, About(game, phase, int(i)));
        row.face->SetStyle(id == _games->Me() ? "item picked" : "item");
        if (const Friend* one = _friends->Find(id)) {
            row.hearts->Show();
            row.hearts->SetText(std::to_string(one->hearts));
        }
        // Before the start the order of the records says nothing about points, so no place is
        // shown.
        row.amount->Show(phase == GamePhase::Running || phase == GamePhase::Ended);
        row.amount->SetText(std::to_string(i + 1));
        row.amount->SetIcon(i == 0 ? "crown" : "");
        // The handler gets its own copy of the id, because the reference belongs to a record that
        // may be gone by the time of the tap.
        row.face->Clicked.Add(*this, [this, id] { Open(kPlayerInfo, {id, _id}); });
    });
}

// Whoever has joined has accepted, and so has who has points.
std::string PrivateGameScreen::About(const PrivateGames::Game& game, GamePhase phase, int place) const {
    const auto& record = game.sorted_player_records(place);
    if (phase == GamePhase::Running || phase == GamePhase::Ended) return _games->PointsText(record);
    // The player's own record counts as accepted without a look at joined_players.
    const bool hasAccepted = record.score() > 0 || record.player_id() == _games->Me() ||
                             std::ranges::count(game.joined_players(), record.player_id());
    return _texts->GetTextByKey(hasAccepted ? "Accepted" : "Invited");
}

Task<> PrivateGameScreen::Act() {
    const auto game = _games->Find(_id);
    _silence->Hide();
    // Uses the phase at the time of the tap. If the game ended after the last redraw, this opens
    // the results even though the button still said to invite.
    if (game) co_await (this->*kPhases[size_t(_games->PhaseOf(*game))].act)();
}
Task<> PrivateGameScreen::Invite() { return Ask<InviteToPrivateGame>(*this, _id); }
Task<> PrivateGameScreen::Claim() { return Ask<PrivateGameResults>(*this, _id); }

Task<> PrivateGameScreen::Join() {
    const auto join = [this] { return _api->JoinPrivateGameViaId(_id); };
    const auto reply = co_await _games->Make(join);
    // A join may have worked although its answer got lost, so the note appears only if this game
    // wasn't entered.
    _silence->Show(reply.TimedOut() && _games->Entered() != _id);
}

Task<> PrivateGameScreen::Leave() {
    const auto game = _games->Find(_id);
    if (!game) co_return;
    const bool isIn = _games->PhaseOf(*game) != GamePhase::Invited;
    // Declining an invitation costs no points and skips the question: with isIn false, the dialog
    // isn't opened.
    if (isIn && !co_await Confirm(*this, "Leave this game?", "Your points are lost.", "Leave", "Stay"))
        co_return;
    const auto leave = [this] { return _api->LeavePrivateGame(_id); };
    const auto reply = co_await _games->Make(leave);
    _silence->Show(reply.TimedOut());
    // Whether the game is gone decides, not the reply, so a leave that worked in spite of a
    // timeout also closes the screen.
    if (!_games->Find(_id)) GoBack();
}

}  // namespace Orvex
