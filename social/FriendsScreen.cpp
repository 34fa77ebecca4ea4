/*
 * Shows invitations, friends, players of other games and unanswered requests, and takes the
 * player's answers to them. While the screen is enabled Follow refreshes the shared Friends
 * service again and again; FriendsChanged leads to ShowPeople, which sorts a copy of the friends
 * and fills the groups, with ShowFriend and ShowElsewhere drawing single rows. Taps on yes, no and
 * invite go through Answer to Settle, which runs the chosen call, remembers whom it failed for and
 * refreshes the lists. Removing a friend takes its own path, from a swipe to a dialog.
 */
#include "social/FriendsScreen.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/AutoScaleInOutAnimation.h"
#include "app/widgets/SwipeAway.h"
#include "avatar/AvatarSignals.h"
#include "avatar/ProfileTextureGenerator.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "engine/text/Culture.h"
#include "engine/text/Format.h"
#include "protocol/economy/Trading.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/social/Social.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"
#include "services/social/SocialApi.h"
#include "social/FriendDialogs.h"
#include "social/crossgame/CorvaneFriendService.h"
#include "social/crossgame/CorvaneProfile.h"
#include "social/crossgame/SocialRow.h"
#include "social/games/PrivateGames.h"

namespace Orvex {

static const ShownBy<FriendsScreen> kRow{kFriends, {.title = "Friends", .icon = "people"}};

void FriendsScreen::OnCreate() {
    _portraits = Host().Create<ProfileTextureGenerator>();
    OnTap(_backButton, &FriendsScreen::GoBack);
    OnTap(_addButton, [this] { Open(kAddFriend); });
    OnTap(_gamesButton, [this] { Open(kPrivateGames); });
    OnTap(_boxesButton, [this] { Open(kTradeBoxes); });
    OnTap(_guideButton, [this] { return Ask<FriendsGuide>(*this); });
    _invitationFold->SetUp(*_invitations);
    _friendFold->SetUp(*_friends);
    // The list is bound once to _sorted and a function that draws a row; later SortFriends only
    // hands it the new count. The list of people elsewhere works the same way.
    _friends->Show<PersonRow>(_sorted, [this](PersonRow& row, const Friend& one) { ShowFriend(row, one); });
    _elsewhereFold->SetUp(*_elsewhere);
    _elsewhere->Show<SocialRow>(
        _all->Elsewhere(), [this](SocialRow& row, const FriendElsewhere& one) { ShowElsewhere(row, one); });
    _askedFold->SetUp(*_asked);
    auto& warning = _boxesFull->Host().Add<AutoScaleInOutAnimation>();
    warning.EndScale = 1.4f;
    warning.Time = 0.6f;
    On<InventoryApiUpdatedSignal>([this] { ShowOwnBoxes(); });
    ShowOwnBoxes();
    On<FriendsChanged>([this] { ShowPeople(); });
    // The picker hands over the place of the label, so the labels must keep step with kByDate = 1
    // and kByLevel = 2 in SortFriends; any other value sorts by name. Another order starts
    // unreversed, while choosing the same one again turns it round.
    _sort->SetUp("friendOrder", {"ABC", "DATE", "LEVEL"}, [this](int order) {
        _order = order;
        _isReversed = false;
        ShowPeople();
    });
    _sort->ChosenAgain.Add(*this, [this] {
        _isReversed = !_isReversed;
        ShowPeople();
    });
}

void FriendsScreen::OnEnable() {
    // Friends asks for details once per id, so without this the rows would keep what was learned
    // on an earlier visit.
    _all->LookAnew();
    _following = Follow();
}

Task<> FriendsScreen::Follow() {
    constexpr double kPause = 5;
    for (;;) {
        const bool isHeard = co_await _all->Refresh();
        // A failed refresh matters only while no lists are known at all: then the loop ends and
        // the retry starts a new one. Otherwise the old lists stay and the next try comes after
        // the pause.
        if (!isHeard && !_all->AreKnown()) co_return _face->ShowFailed([this] { _following = Follow(); });
        co_await Seconds(kPause);
    }
}

void FriendsScreen::SortFriends() {
    constexpr int kByDate = 1, kByLevel = 2;
    // Levels come with the details, which this starts to fetch without waiting. The sort below
    // uses the levels at hand, and the FriendsChanged that follows sorts again.
    if (_order == kByLevel) _all->LookAtAll();
    _sorted = _all->All();
    std::ranges::stable_sort(_sorted, [this](const Friend& one, const Friend& other) {
        // Reversing swaps the two arguments instead of turning the finished list round, so equal
        // friends keep their order either way. Levels 5, 9, 7 become 9, 7, 5, and reversed 5, 7,
        // 9.
        const auto& [a, b] = _isReversed ? std::tie(other, one) : std::tie(one, other);
        if (_order == kByDate) return a.sinceMs > b.sinceMs;
        if (_order == kByLevel) return a.level > b.level;
        return Culture::Current().Compare(a.name, b.name, true) < 0;
    });
    _friends->Update(_sorted.size());
}

void FriendsScreen::ShowPeople() {
    _gamesButton->Show(_gates->IsOpen(Gate::PrivateGames));
    // Refills _sorted, so it has to come before the friend group below asks whether that is empty.
    SortFriends();
    const auto& invitations = _all->Invitations();
    const auto& asked = _all->Asked();
    _invitationGroup->SetActive(!invitations.empty());
    _friendGroup->SetActive(!_sorted.empty());
    _askedGroup->SetActive(!asked.empty());
    _elsewhereGroup->SetActive(!_all->Elsewhere().empty());
    _elsewhere->Update(_all->Elsewhere().size());
    if (_all->Count() == 0 && invitations.empty() && asked.empty())
        _face->ShowEmpty("people", "No friends yet", "Send each other boxes, play games of your own.",
                         "Add a friend", [this] { Open(kAddFriend); });
    else
        _face->Hide();
    // A limit of 0 leaves out the second part: 12 people give "12/50" with a limit of 50 and "12"
    // without one.
    const uint32_t limit = _gameMaster->PlayerProperties().social_friend_limit();
    _count->SetText(std::to_string(_all->Count()) + (limit ? "/" + std::to_string(limit) : ""));
    _invitationCount->SetText(std::to_string(invitations.size()));
    _askedCount->SetText(std::to_string(asked.size()));
    _addButton->SetInteractable(_all->HasRoom());

    // The handlers copy the id because they run after this call, when the vector in Friends may
    // hold somebody else at that place.
    _invitations->Show<PersonRow>(invitations.size(), [&](PersonRow& row, size_t i) {
        row.Show(invitations[i], *_portraits, About(invitations[i].id, _all->Since(invitations[i])));
        row.yesButton->Show();
        row.yesButton->SetInteractable(_all->HasRoom());
        row.noButton->Show();
        row.yesButton->Clicked.Add(*this,
                                   [this, id = invitations[i].id] { Answer(&FriendsScreen::Accept, id); });
        row.noButton->Clicked.Add(*this,
                                  [this, id = invitations[i].id] { Answer(&FriendsScreen::Decline, id); });
    });
    _asked->Show<PersonRow>(asked.size(), [&](PersonRow& row, size_t i) {
        row.Show(asked[i], *_portraits, About(asked[i].id, _all->Since(asked[i])));
        row.noButton->Show();
        row.noButton->Clicked.Add(*this, [this, id = asked[i].id] { Answer(&FriendsScreen::Cancel, id); });
    });
}

void FriendsScreen::ShowFriend(PersonRow& row, const Friend& person) {
    using enum TradeStatus;
    // Drawing a row is what asks for its details; FriendsChanged then draws it again with them. As
    // an id is asked for once until LookAnew, this doesn't go round in circles.
    _all->LookAt(person.id);
    const auto [status, seconds] = _all->StateOf(person);
    const char* about = status == Respond    ? "Has sent you a box"
                        : status == Complete ? "A box to open"
                        : status == Sent     ? "Has your box"
                                             : "Send a box";
    const std::string next = status == Cooldown
                                 ? _texts->Format("Next box in {0}", _texts->FormatTime(int64_t(seconds)))
                                 : _texts->GetTextByKey(about);
    row.Show(person, *_portraits, _all->MayTrade() ? next + "\n" + LastTrade(person) : _all->Since(person));
    row.ShowOnline(person.isOnline);
    row.hearts->Show();
    row.hearts->SetText(std::to_string(person.hearts));
    row.next->Show();
    // What they have sent, or would like.
    const auto* waiting = status == Respond || status == Complete ? person.BoxToMe() : nullptr;
    // A box of theirs to answer or open decides the icon; otherwise it is the kind they prefer,
    // which shows only while the status is New. With no good to show the button stays hidden.
    const Good* good = waiting ? GoodOf(waiting->resource_type()) : GoodOf(person.prefers);
    row.box->Show(good && (waiting || status == New));
    row.box->SetStyle(waiting ? "button square primary" : "button square");
    if (good) row.box->SetIcon(good->icon);
    row.box->Clicked.Add(*this, [this, id = person.id] { Open(kPlayerInfo, {id, "", true}); });
    row.face->Clicked.Add(*this, [this, id = person.id] { Open(kPlayerInfo, id); });
    OfferEnd(*row.face, person.id);
}

// When its row is swiped away.
void FriendsScreen::OfferEnd(Button& row, const std::string& id) {
    auto& swipe = row.Host().GetOrAdd<SwipeAway>();
    // SwipeAway stays on the row from one call to the next, so the former handler has to go, or a
    // swipe would also act on whoever the row showed before.
    swipe.Swiped.Clear();
    swipe.Swiped.Add(*this, [this, id] {
        if (!_removing.Running()) _removing = End(id);
    });
}

std::string FriendsScreen::LastTrade(const Friend& person) const {
    // Only the player's own sending counts here; a missing message and a time of 0 both read as
    // not having traded.
    const int64_t sent = person.fromMe ? person.fromMe->last_send_timestamp() : 0;
    if (!sent) return _texts->GetTextByKey("You have not traded yet");
    const DateTime day = Utils::Epoch::FromEpochTime(sent).ToLocal();
    return _texts->GetTextByKey("Last trade") + " " + FormatValue(day, _texts->GetTextByKey("MMMM dd, yyyy"));
}

Task<> FriendsScreen::End(std::string id) { co_await Ask<RemoveFriend>(*this, id); }

void FriendsScreen::ShowElsewhere(SocialRow& row, const FriendElsewhere& person) {
    _all->LookAt(person.id);
    row.Show("", person.name, About(person.id, _texts->GetTextByKey("Plays another of our games")));
    row.next->Show();
    row.face->Clicked.Add(*this, [this, id = person.id] { Open(kFriendCorvaneProfile, id); });
    row.inviteButton->Show(_gameMaster->IsFeatureEnabled(FeatureFlags::SOCIAL_V2_INVITE_BUTTON));
    row.inviteButton->SetTextKey(person.isInvited ? "INVITED" : "Invite");
    row.inviteButton->SetInteractable(!person.isInvited);
    row.inviteButton->Clicked.Add(*this, [this, id = person.id] { Answer(&FriendsScreen::Invite, id); });
    OfferEnd(*row.face, person.id);
}

void FriendsScreen::ShowOwnBoxes() {
    _boxesButton->Show(_all->MayTrade());
    _boxCount->SetText(std::to_string(_inventory->Held().All<Inventory::TradeBoxProto>().size()));
    _boxesFull->Show(_inventoryManager->TradeBoxesFull());
}

std::string FriendsScreen::About(const std::string& id, const std::string& text) const {
    return id == _failed ? _texts->GetTextByKey("The server could not do that. Please try again.") : text;
}

// One at a time; the list tells what came of it.
void FriendsScreen::Answer(Act act, std::string id) {
    if (!_answering.Running()) _answering = Settle(act, std::move(id));
}
Task<> FriendsScreen::Settle(Act act, std::string id) {
    // An empty text from the act means success; anything else marks this person, and About
    // replaces their line with the failure until the next answer begins.
    _failed.clear();
    const std::string failure = co_await (this->*act)(id);
    if (!failure.empty()) _failed = id;
    const bool isHeard = co_await _all->Refresh();
    // After a failed refresh the lists haven't changed, so the rows are drawn here for the mark in
    // _failed to show or vanish.
    if (!isHeard) ShowPeople();
}
Task<std::string> FriendsScreen::Accept(std::string id) {
    auto reply = co_await _social->AcceptFriendInvite(id);
    co_return Accepted(std::move(reply), "").Error();
}
Task<std::string> FriendsScreen::Decline(std::string id) {
    auto reply = co_await _social->DeclineFriendInvite(id);
    co_return Accepted(std::move(reply), "").Error();
}
Task<std::string> FriendsScreen::Cancel(std::string id) {
    auto reply = co_await _social->CancelFriendInvite(id);
    co_return Accepted(std::move(reply), "").Error();
}
Task<std::string> FriendsScreen::Invite(std::string id) {
    const std::string failure = co_await _otherGames->SendGameInvite(kThisGame, std::move(id));
    // Makes Friends ask for this person's details anew, as it would otherwise count them as seen.
    _all->LookAnew();
    co_return failure;
}

}  // namespace Orvex
