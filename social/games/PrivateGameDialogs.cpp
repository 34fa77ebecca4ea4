/*
 * Runs the dialogs around private games and fills the rows they share with the screens. Each Run
 * is a coroutine that sets up its widgets, waits for a button or a result, and closes its part by
 * returning. Server calls go through _games->Make. Joining and inviting judge success by the state
 * of the games or friends as well as by the reply, because an answer can get lost after the server
 * has acted.
 */
#include "social/games/PrivateGameDialogs.h"

#include "app/localization/LocalizationManager.h"
#include "avatar/ProfileTextureGenerator.h"
#include "engine/device/Device.h"
#include "protocol/quests/EventRpc.pb.h"
#include "runtime/math/FirstOrNull.h"
#include "services/social/PrivateGameApi.h"

namespace Orvex {

void ShowMilestones(Column& rows, const PrivateGames& games, const PrivateGames::Game& game,
                    ProfileTextureGenerator& portraits, PlatformAPI::LocalizationManager& texts) {
    // LeaderIn returns null for a game without records, so no rows are shown then and the
    // dereference below isn't reached.
    const size_t count = game.sorted_player_records().empty() ? 0 : kMilestones.size();
    rows.Show<PersonRow>(count, [&](PersonRow& row, size_t i) {
        const Milestone& milestone = kMilestones[i];
        const auto& leader = *LeaderIn(game, milestone);
        row.Show(games.PersonOf(leader.player_id()), portraits, texts.GetTextByKey(milestone.text));
        row.amount->Show();
        row.amount->SetIcon(milestone.icon);
        row.amount->SetText(std::to_string(milestone.of(leader)));
    });
}

// The place must be the index of an existing record, so the -1 that PlaceOf gives for somebody who
// doesn't play may not be passed. Index 0 reads as "Place 1" and gets the crown.
void ShowPlace(PersonRow& row, const PrivateGames& games, const PrivateGames::Game& game, int place,
               ProfileTextureGenerator& portraits, PlatformAPI::LocalizationManager& texts) {
    const auto& record = game.sorted_player_records(place);
    row.Show(games.PersonOf(record.player_id()), portraits,
             texts.Format("Place {0}, {1}", place + 1, games.PointsText(record)));
    row.amount->Show(place == 0);
    row.amount->SetIcon("crown");
}

// --- Joining

std::string JoinText(const PrivateGames& games, const PlatformAPI::LocalizationManager& texts) {
    // A price of 0 means the next game is free, and the text then leaves the amount out.
    return games.Price() ? texts.Format("Join for {0} <sprite name=\"coin\">", games.Price())
                         : texts.Text("Join the game");
}

// Sets up the entry and then waits, while Join runs as the entry's callback and reports back
// through _isIn and _joined.
Task<std::string> JoinPrivateGame::Run() {
    constexpr size_t kDigits = 8;
    // With 3 games in use and a limit of 10, the text offers 7 slots.
    _slots->SetText(_texts->Format("Joining a game will use 1 of your {0} available game slots.",
                                   kMostPrivateGames - _games->InUse()));
    _entry->awaitsButton = true;
    _entry->SetUp(kDigits, JoinText(*_games, *_texts),
                  [this](std::string code) { return Join(std::move(code)); });
    const Task<Button*> leaving = Choice(*_closeButton);
    // Ends on whichever comes first, a join that worked or the close button. A failed attempt
    // leaves _isIn false, so the player can enter another code.
    co_await Until([&] { return _isIn || !leaving.Running(); });
    co_return _joined;
}

Task<> JoinPrivateGame::Join(std::string code) {
    using Reply = Event::JoinPrivateGameResponseProto;
    static constexpr std::pair<Reply::Result, const char*> kErrors[] = {
        {Reply::UNSET, "Unset."},
        {Reply::FORBIDDEN, "Forbidden."},
        {Reply::GAME_NOT_FOUND, "Game could not be found."},
        {Reply::NOT_INVITED, "Not authorized to join this game."},
        {Reply::ALREADY_JOINED, "Game already joined."}};
    // Locked until the answer is there, so the player can't close the dialog in the middle of a
    // join and miss which game was entered.
    _closeButton->SetInteractable(false);
    const auto join = [&] { return _api->JoinPrivateGameViaCode(code); };
    const auto reply = co_await _games->Make(join);
    _closeButton->SetInteractable(true);
    // A game that was entered counts as joined even if the reply failed. So _joined is empty
    // whenever _isIn is false, and closing the dialog then returns no id.
    _joined = _games->Entered();
    _isIn = reply.Success() || !_joined.empty();
    if (_isIn) co_return;
    // Has to come before the lookup below, which reads the result out of the reply.
    if (!reply.Result())
        co_return _entry->Refuse(
            _texts->GetTextByKey("Failed to get a response from server, please try again later."));
    // Results without a row in the table are shown by their name under a general text.
    const auto* known = FirstOrNull(kErrors, [&](const auto& row) { return row.first == reply->result(); });
    _entry->Refuse(known ? _texts->GetTextByKey(known->second)
                         : _texts->GetTextByKey("An error has occurred:") + "\n" +
                               std::string(reply.ResultName()));
}

// The handler keeps its own copy of the code but refers to the button and the device, so both must
// live as long as the handler. After one copy the button stays disabled.
static void OfferCopy(Button& button, Device& device, const std::string& code) {
    button.Clicked.Add(button, [&button, &device, code] {
        device.SetClipboard(code);
        button.SetTextKey("Copied");
        button.SetInteractable(false);
    });
}

Task<> PrivateGameCode::Run(std::string code) {
    // The label shows the code in groups, while the clipboard gets it as it came.
    _code->SetText(InGroups(code));
    OfferCopy(*_copyButton, *_device, code);
    co_await Choice(*_closeButton);
}

// --- Asking friends

Task<> InviteToPrivateGame::Run(std::string gameId) {
    // If the game is no longer known, the dialog ends without asking anything.
    const auto game = _games->Find(gameId);
    if (!game) co_return;
    _code->SetText(InGroups(game->code()));
    _silence->Hide();
    OfferCopy(*_copyButton, *_device, game->code());
    // Must be added before the first offer(), because FriendPicker::Show runs Changed at once and
    // that sets the first count and the state of the invite button.
    _friends->Changed.Add(*this, [this] {
        _count->SetText(std::to_string(_friends->Offered()));
        _inviteButton->SetInteractable(!_friends->Chosen().empty());
    });
    // Runs again whenever the games change. It hands the current choice back to the picker, which
    // drops those who have joined or been invited since.
    const auto offer = [this, gameId] {
        const auto now = _games->Find(gameId);
        if (!now) return;
        // The picker keeps this filter after offer has returned, so it holds its own copy of now.
        const auto isFree = [now](const Friend& one) {
            return PlaceOf(*now, one.id) < 0 && !std::ranges::count(now->invited_players(), one.id);
        };
        _friends->Show(isFree, _friends->Chosen());
    };
    offer();
    On<PrivateGamesChanged>(offer);
    for (;;) {
        const Button* answer = co_await Choice(*_inviteButton, *_closeButton);
        if (answer == &*_closeButton) co_return;
        _inviteButton->SetInteractable(false);
        const auto invite = [&] { return _api->InviteToPrivateGame(gameId, _friends->Chosen()); };
        const auto reply = co_await _games->Make(invite);
        // Whoever is invited isn't offered any more, also where the answer got lost.
        if (reply.Success() || _friends->Chosen().empty()) co_return;
        // Reached only with friends still chosen, so the button can be enabled for another try.
        // The note is shown for a timeout and hidden for other failures.
        _silence->Show(reply.TimedOut());
        _inviteButton->SetInteractable(true);
    }
}

// --- Prizes and results

Task<> PrivateGamePrizes::Run(int winnerGold, int winnerCards, int otherGold, int otherCards) {
    // Amounts of 0 are hidden: for 50, 5, 0 and 1 the label _otherGold disappears and the other
    // three stay.
    const std::pair<Slot<Label>&, int> prizes[] = {{_winnerGold, winnerGold},
                                                   {_winnerCards, winnerCards},
                                                   {_otherGold, otherGold},
                                                   {_otherCards, otherCards}};
    for (const auto& [label, amount] : prizes) {
        label->Show(amount > 0);
        label->SetText(std::to_string(amount));
    }
    co_await Choice(*_closeButton);
}

Task<> PrivateGameResults::Run(std::string gameId) {
    const auto game = _games->Find(gameId);
    // The winner's row needs record 0, so a game without records has no results to show.
    if (!game || game->sorted_player_records().empty()) co_return;
    _portraits = Host().Create<ProfileTextureGenerator>();
    const std::string& host = _games->PersonOf(game->created_by()).name;
    // Without a known name for the host, the game's own name serves as the title.
    _title->SetText(host.empty() ? game->name() : _texts->Format("{0}'s Game has ended", host));
    const int place = PlaceOf(*game, _games->Me());
    ShowPlace(*_winner, *_games, *game, 0, *_portraits, *_texts);
    // Place 0 is already shown as the winner and -1 has no record, so the player's own row needs a
    // place of 1 or more.
    _me->Host().SetActive(place > 0);
    if (place > 0) ShowPlace(*_me, *_games, *game, place, *_portraits, *_texts);
    ShowMilestones(*_milestones, *_games, *game, *_portraits, *_texts);
    const Button* answer = co_await Choice(*_claimButton, *_closeButton);
    // Closing the dialog sends nothing to the server, so the reward isn't collected.
    if (answer != &*_claimButton) co_return;
    _claimButton->SetInteractable(false);
    const auto collect = [&] { return _api->CollectPrivateGameReward(gameId); };
    const auto reply = co_await _games->Make(collect, Proof::Gain);
    _deals->TellIfLost(reply);
}

}  // namespace Orvex
