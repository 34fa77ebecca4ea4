#include "social/PlayerInfo.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "economy/Goods.h"
#include "protocol/chat/ChatRpc.pb.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/social/Social.pb.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/social/SocialApi.h"
#include "services/social/TradeboxApi.h"
#include "social/crossgame/CorvaneProfile.h"

namespace Orvex {

using Inventory::TradeBoxProto;

static const ShownBy<PlayerInfo> kRow{kPlayerInfo};

void PlayerInfo::OnCreate() {
    OnTap(_backButton, &PlayerInfo::OnBackKey);
    OnTap(_closeBoxesButton, &PlayerInfo::OnBackKey);
    OnTap(_actionButton, &PlayerInfo::Act);
    OnTap(_removeButton, &PlayerInfo::Remove);
    OnTap(_allGamesButton, [this] { Open(kFriendCorvaneProfile, _id); });
    On<FriendsChanged>([this] { ShowPerson(); });
}

void PlayerInfo::OnOpen(const std::string& id) {
    _id = id;
    _stranger = {.id = id};
    ShowBoxes(false);
    ShowPerson();
    _following = Follow();
}
void PlayerInfo::OnBackKey() {
    if (_picker->Active())
        ShowBoxes(false);
    else
        GoBack();
}

Task<> PlayerInfo::Follow() {
    constexpr double kPause = 5;
    for (;;) {
        co_await _all->Refresh();
        if (!_all->Find(_id) && _stranger.name.empty()) co_await AskWhoThatIs();
        co_await Seconds(kPause);
    }
}

Task<> PlayerInfo::AskWhoThatIs() {
    const std::vector<std::string> ids{_id};
    const auto reply = co_await _players->GetPlayerInfo(ids);
    if (!reply.Success() || reply->players().empty()) co_return;
    _stranger = AcquaintanceOf(reply->players(0));
    ShowPerson();
}

bool PlayerInfo::IsMe() const { return _id == _players->Player().player_id(); }

void PlayerInfo::ShowPerson() {
    const Friend* one = _all->Find(_id);
    ShowFigure(one ? static_cast<const Acquaintance&>(*one) : _stranger);
    _exchange->SetActive(one != nullptr);
    _hearts->Show(one != nullptr);
    _removeButton->Show(one != nullptr);
    _allGamesButton->Show(one != nullptr);
    _actionButton->Show(one || !IsMe());
    if (one) return ShowExchange(*one);
    const bool isAsked = std::ranges::count(_all->Asked(), _id, &Acquaintance::id) > 0;
    const bool asksMe = std::ranges::count(_all->Invitations(), _id, &Acquaintance::id) > 0;
    _actionButton->SetTextKey(isAsked ? "Invitation sent" : asksMe ? "Accept" : "Ask to be friends");
    _actionButton->SetInteractable(!isAsked);
    _hint->SetTextKey(isAsked  ? "They haven't answered yet."
                      : asksMe ? "Wants to be friends"
                      : IsMe() ? "This is you."
                               : "Friends send each other boxes and play games of their own.");
}

void PlayerInfo::ShowFigure(const Acquaintance& person) {
    _name->SetText(person.name);
    _faction->Show(person.faction);
    _faction->SetFaction(person.faction);
    _level->Show(person.level > 0);
    _level->SetText(std::to_string(person.level));
    if (person.avatar && std::exchange(_figure, person.id) != person.id)
        _avatar->SetAvatar(*person.avatar, person.faction);
}

void PlayerInfo::ShowExchange(const Friend& person) {
    _hearts->SetText(std::to_string(person.hearts));
    ShowBox(*_mine, *_mineText, person.BoxFromMe());
    ShowBox(*_theirs, *_theirsText, person.BoxToMe());
    struct Step {
        const char *action, *hint;
        bool isOpen;
    };
    static constexpr Step kSteps[] = {
        {"Send a box", "", false},
        {"Choose a box", "Boxes make friends: both get what is in them.", true},
        {"Answer with a box", "Send one of another kind, and theirs opens.", true},
        {"Open their box", "Both boxes are on their way.", true},
        {"Send a box", "Waiting for your friend to complete the trade with a Trade Item.", false},
        {"Send a box", "Only one trade allowed per day.", false}};
    const Step& step = kSteps[size_t(_all->StateOf(person).status)];
    _actionButton->SetTextKey(step.action);
    _actionButton->SetInteractable(step.isOpen);
    _hint->SetTextKey(step.hint);
}

void PlayerInfo::ShowBox(Picture& picture, Label& text, const TradeBoxProto* box) {
    const Good* good = box && box->status() == TradeBoxProto::SENT ? GoodOf(box->resource_type()) : nullptr;
    picture.SetIcon(good ? good->icon : "crate");
    text.SetText(good ? _texts->GetResourceText(good->type) : _texts->GetTextByKey("Nothing yet"));
}

// Those that the friend would like most come first; of what they have just sent they want none.
void PlayerInfo::ShowBoxes(bool show) {
    _picker->SetActive(show);
    const Friend* one = _all->Find(_id);
    if (!show || !one) return;
    const TradeBoxProto* theirs = one->BoxToMe();
    const auto isBlocked = [&](const TradeBoxProto* box) {
        return theirs && theirs->status() == TradeBoxProto::SENT &&
               box->resource_type() == theirs->resource_type() && box->resource_type() != Resource::FABLED;
    };
    std::vector<const TradeBoxProto*> boxes;
    for (const TradeBoxProto& box : _inventory->Held().All<TradeBoxProto>()) boxes.push_back(&box);
    std::ranges::stable_sort(boxes, std::greater(), [&](const TradeBoxProto* box) {
        return std::tuple(box->resource_type() == Resource::FABLED,
                          box->resource_type() == one->prefers && !isBlocked(box), !isBlocked(box),
                          int(box->resource_type()));
    });
    _noBoxes->Show(boxes.empty());
    _boxes->Show<TradeBoxRow>(boxes.size(), [&](TradeBoxRow& row, size_t i) {
        const Good* good = GoodOf(boxes[i]->resource_type());
        const bool blocked = isBlocked(boxes[i]);
        row.icon->SetIcon(good ? good->icon : "crate");
        row.name->SetText(good ? _texts->GetResourceText(good->type) : "");
        row.note->Show(blocked || boxes[i]->resource_type() == one->prefers);
        row.note->SetTextKey(blocked ? "The same as theirs" : "They like this");
        row.face->SetInteractable(!blocked);
        row.face->Clicked.Clear();
        row.face->Clicked.Add(*this, [this, uid = boxes[i]->uid()] {
            if (!_giving.Running()) _giving = Give(uid);
        });
    });
}

Task<> PlayerInfo::Act() {
    const Friend* one = _all->Find(_id);
    if (!one)
        co_await Befriend();
    else if (_all->StateOf(*one).status == TradeStatus::Complete)
        co_await OpenTheirs();
    else
        ShowBoxes(true);
}

// Whoever answers a box may open it at once.
Task<> PlayerInfo::Give(std::string uid) {
    ShowBoxes(false);
    const auto send = [this, uid] { return _trades->SendTrade(_id, uid); };
    const auto reply = co_await _deals->Make(send);
    co_await _all->Refresh();
    if (!reply.Success()) {
        _hint->SetTextKey("They didn't get it. Your box is still yours.");
        co_return;
    }
    _steps->AddPlayerCompletedTutorialStep("HAS_SENT_TRADE");
    const Friend* one = _all->Find(_id);
    if (one && _all->StateOf(*one).status == TradeStatus::Complete) co_await OpenTheirs();
}

Task<> PlayerInfo::OpenTheirs() {
    const Friend* one = _all->Find(_id);
    if (!one || !one->BoxToMe()) co_return;
    const auto open = [this, uid = one->BoxToMe()->uid()] { return _trades->OpenTrade(_id, uid); };
    co_await _deals->Make(open);
    co_await _all->Refresh();
}

Task<> PlayerInfo::Befriend() {
    if (std::ranges::count(_all->Invitations(), _id, &Acquaintance::id)) {
        co_await _social->AcceptFriendInvite(_id);
    } else {
        const std::vector<std::string> ids{_id};
        co_await _social->SendBatchFriendInvite(ids);
    }
    co_await _all->Refresh();
}

Task<> PlayerInfo::Remove() {
    const bool isSure =
        co_await Confirm(*this, _texts->GetTextByKey("End this friendship?"),
                         _texts->GetTextByKey("You will have to ask them again."),
                         _texts->GetTextByKey("End it"), _texts->GetTextByKey("Stay friends"));
    if (!isSure) co_return;
    const auto answer = co_await _social->RemoveFriend(_id);
    co_await _all->Refresh();
    if (answer && !_all->Find(_id)) GoBack();
}

}  // namespace Orvex
