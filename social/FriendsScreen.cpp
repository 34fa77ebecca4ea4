#include "social/FriendsScreen.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/SwipeAway.h"
#include "avatar/AvatarSignals.h"
#include "avatar/ProfileTextureGenerator.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "engine/text/Culture.h"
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
    On<InventoryApiUpdatedSignal>([this] { ShowOwnBoxes(); });
    ShowOwnBoxes();
    On<FriendsChanged>([this] { ShowPeople(); });
    _sort->SetUp("friendOrder", {"ABC", "Newest", "Level"}, [this](int order) {
        _order = order;
        _isReversed = false;
        ShowPeople();
    });
    _sort->ChosenAgain.Add(*this, [this] {
        _isReversed = !_isReversed;
        ShowPeople();
    });
}

Task<> FriendsScreen::Follow() {
    constexpr double kPause = 5;
    for (;;) {
        const bool isEmpty = _all->All().empty() && _all->Invitations().empty() && _all->Asked().empty();
        const bool isHeard = co_await _all->Refresh();
        if (!isHeard && isEmpty) co_return _face->ShowFailed([this] { _following = Follow(); });
        co_await Seconds(kPause);
    }
}

void FriendsScreen::ShowPeople() {
    _gamesButton->Show(_gates->IsOpen(Gate::PrivateGames));
    std::vector<const Friend*> friends;
    for (const Friend& one : _all->All()) friends.push_back(&one);
    std::ranges::stable_sort(friends, [this](const Friend* a, const Friend* b) {
        if (_isReversed) std::swap(a, b);
        if (_order == 1) return a->sinceMs > b->sinceMs;
        if (_order == 2) return a->level > b->level;
        return Culture::Current().Compare(a->name, b->name, true) < 0;
    });
    const auto& invitations = _all->Invitations();
    const auto& asked = _all->Asked();
    _invitationGroup->SetActive(!invitations.empty());
    _friendGroup->SetActive(!friends.empty());
    _askedGroup->SetActive(!asked.empty());
    if (friends.empty() && invitations.empty() && asked.empty())
        _face->ShowEmpty("people", "No friends yet", "Send each other boxes, play games of your own.",
                         "Add a friend", [this] { Open(kAddFriend); });
    else
        _face->Hide();
    const auto most = _gameMaster->PlayerProperties().social_friend_limit();
    const bool hasRoom = friends.size() + 1 < size_t(most);  // the server has the last word
    _count->SetText(std::to_string(friends.size()) + "/" + std::to_string(most));
    _addButton->SetInteractable(hasRoom);

    _invitations->Show<PersonRow>(invitations.size(), [&](PersonRow& row, size_t i) {
        row.Show(invitations[i], *_portraits, _texts->GetTextByKey("Wants to be friends"));
        row.yesButton->Show();
        row.yesButton->SetInteractable(hasRoom);
        row.noButton->Show();
        row.yesButton->Clicked.Add(*this,
                                   [this, id = invitations[i].id] { Answer(&FriendsScreen::Accept, id); });
        row.noButton->Clicked.Add(*this,
                                  [this, id = invitations[i].id] { Answer(&FriendsScreen::Decline, id); });
    });
    _friends->Show<PersonRow>(friends.size(),
                              [&](PersonRow& row, size_t i) { ShowFriend(row, *friends[i]); });
    _asked->Show<PersonRow>(asked.size(), [&](PersonRow& row, size_t i) {
        row.Show(asked[i], *_portraits, _all->Since(asked[i]));
        row.noButton->Show();
        row.noButton->Clicked.Add(*this, [this, id = asked[i].id] { Answer(&FriendsScreen::Cancel, id); });
    });
}

void FriendsScreen::ShowFriend(PersonRow& row, const Friend& person) {
    using enum TradeStatus;
    const TradeStatus status = _all->StateOf(person).status;
    const char* about = status == Respond    ? "Has sent you a box"
                        : status == Complete ? "A box to open"
                        : status == Sent     ? "Has your box"
                        : status == Cooldown ? "Next box tomorrow"
                                             : "Send a box";
    row.Show(person, *_portraits, _texts->GetTextByKey(about));
    row.ShowOnline(person.isOnline);
    row.hearts->Show();
    row.hearts->SetText(std::to_string(person.hearts));
    row.next->Show();
    const auto* waiting = status == Respond || status == Complete ? person.BoxToMe() : nullptr;
    const Good* good = waiting ? GoodOf(waiting->resource_type()) : nullptr;
    row.box->Show(good != nullptr);
    if (good) row.box->SetIcon(good->icon);
    row.face->Clicked.Add(*this, [this, id = person.id] { Open(kPlayerInfo, id); });
    auto& swipe = row.face->Host().GetOrAdd<SwipeAway>();
    swipe.Swiped.Clear();
    swipe.Swiped.Add(*this, [this, id = person.id] {
        if (!_removing.Running()) _removing = End(id);
    });
}
Task<> FriendsScreen::End(std::string id) { co_await Ask<RemoveFriend>(*this, id); }

void FriendsScreen::ShowOwnBoxes() {
    _boxCount->SetText(std::to_string(_inventory->Held().All<Inventory::TradeBoxProto>().size()));
    _boxesFull->Show(_bag->TradeBoxesFull());
}

// One at a time; the list tells what came of it.
void FriendsScreen::Answer(Task<bool> (FriendsScreen::*answer)(std::string), std::string id) {
    if (!_answering.Running()) _answering = Settle(answer, std::move(id));
}
Task<> FriendsScreen::Settle(Task<bool> (FriendsScreen::*answer)(std::string), std::string id) {
    co_await (this->*answer)(id);
    co_await _all->Refresh();
}
Task<bool> FriendsScreen::Accept(std::string id) { co_return bool(co_await _social->AcceptFriendInvite(id)); }
Task<bool> FriendsScreen::Decline(std::string id) {
    co_return bool(co_await _social->DeclineFriendInvite(id));
}
Task<bool> FriendsScreen::Cancel(std::string id) { co_return bool(co_await _social->CancelFriendInvite(id)); }

}  // namespace Orvex
