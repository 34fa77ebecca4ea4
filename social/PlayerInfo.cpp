/*
 * Shows one player, friend or not, and lets the user befriend, trade with or remove them. Begin
 * draws what is known at once and starts Follow, which fetches the player's record and keeps
 * refreshing Friends; FriendsChanged redraws the person and the numbers. The action button leads
 * to Act, which picks Befriend, Give or OpenTheirs from the current state, and each of these
 * refreshes Friends after its request. What is needed from Friends across a wait is copied or
 * looked up again, because a refresh may replace the list.
 */
#include "social/PlayerInfo.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "engine/core/Euler.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Tweens.h"
#include "protocol/chat/ChatRpc.pb.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "protocol/quests/Event.pb.h"
#include "protocol/social/Social.pb.h"
#include "rpc/gamemaster/FeatureFlags.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/DailyReset.h"
#include "services/player/PlayerApi.h"
#include "services/social/SocialApi.h"
#include "services/social/TradeboxApi.h"
#include "social/FriendDialogs.h"
#include "social/PlayerNumbers.h"
#include "social/TradeBoxes.h"
#include "social/crossgame/CorvaneProfile.h"
#include "social/games/PrivateGames.h"
#include "world/effects/CollectibleTradeboxVisuals.h"

namespace Orvex {

using Inventory::TradeBoxProto;

static const ShownBy<PlayerInfo> kRow{kPlayerInfo};

PlayerInfo::PlayerInfo() : _record(std::make_unique<Core::ClientPlayerProto>()) {}
// Defined here, where ClientPlayerProto is complete, as unique_ptr needs that to delete it.
PlayerInfo::~PlayerInfo() = default;

void PlayerInfo::OnCreate() {
    OnTap(_backButton, &PlayerInfo::GoBack);
    OnTap(_actionButton, &PlayerInfo::Act);
    OnTap(_removeButton, &PlayerInfo::Remove);
    OnTap(_allGamesButton, [this] { Open(kFriendCorvaneProfile, _id); });
    OnTap(_heartsButton, [this] { return Ask<FriendHearts>(*this, _id); });
    On<FriendsChanged>([this] {
        ShowPerson();
        ShowNumbers();
    });
}

void PlayerInfo::OnOpen(const PlayerLink& link) {
    _id = link.CardId;
    _gameId = link.gameId;
    Begin();
    // Comes after Begin, whose ShowPerson gives the button its text and state for this player.
    if (link.trades) _actionButton->Click();
}
void PlayerInfo::Begin() {
    // An empty record keeps the former player's data off the screen, and its empty id makes Follow
    // ask who this is.
    _record->Clear();
    _failure = nullptr;
    ShowPerson();
    ShowNumbers();
    ShowBanner();
    _following = Follow();
}
void PlayerInfo::OnDisable() {
    _following.Stop();
    _figure.clear();  // it goes with its picture
    // Emptied so that a box still waiting counts as new the next time, and ShowCrate builds it
    // again.
    _crateUid.clear();
}

Task<> PlayerInfo::Follow() {
    constexpr double kPause = 5;
    for (;;) {
        // Tried again after each pause until a record has come, and not after that; the friend
        // lists are refreshed in every round.
        if (_record->player_id().empty()) co_await AskWhoThatIs();
        co_await _all->Refresh();
        co_await Seconds(kPause);
    }
}

Task<> PlayerInfo::AskWhoThatIs() {
    const std::vector<std::string> ids{_id};
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    if (!reply.Success() || reply->players().empty()) co_return;
    *_record = reply->players(0);
    ShowPerson();
    ShowNumbers();
    ShowBanner();
}

bool PlayerInfo::IsMe() const { return _id == _playerApi->Player().player_id(); }

void PlayerInfo::ShowPerson() {
    const Friend* one = _all->Find(_id);
    ShowFigure(one ? static_cast<const Acquaintance&>(*one) : AcquaintanceOf(*_record));
    const bool mayTrade = one && _all->MayTrade();
    _exchange->SetActive(mayTrade);
    _heartsButton->Show(one != nullptr);
    _removeButton->Show(one != nullptr);
    _allGamesButton->Show(one != nullptr);
    // Strangers get the footer only once the lists are known, since until then a friend can't be
    // told from a stranger. Friends get it when trading is allowed.
    _footer->SetActive(mayTrade || (!one && _all->AreKnown() && !IsMe()));
    _hint->Show(!one || mayTrade);
    // ShowExchange shows it again during a cooldown.
    _pause->Hide();
    if (one) {
        _all->LookAt(_id);
        return ShowExchange(*one);
    }
    const bool isAsked = std::ranges::count(_all->Asked(), _id, &Acquaintance::id) > 0;
    const bool asksMe = std::ranges::count(_all->Invitations(), _id, &Acquaintance::id) > 0;
    _actionButton->SetTextKey(isAsked ? "Invitation sent" : asksMe ? "Accept" : "Ask to be friends");
    _actionButton->SetInteractable(!isAsked);
    Say(isAsked  ? "They haven't answered yet."
        : asksMe ? "Wants to be friends"
        : IsMe() ? "This is you."
                 : "Friends send each other boxes and play games of their own.");
}

// What failed goes first, until the player does something else.
void PlayerInfo::Say(const char* text, const std::string& more) {
    _hint->SetText(_failure ? _texts->GetTextByKey(_failure)
                            : _texts->GetTextByKey(text) + (more.empty() ? "" : "\n" + more));
}

void PlayerInfo::ShowFigure(const Acquaintance& person) {
    _name->SetText(person.name);
    _faction->Show(person.faction);
    _faction->SetFaction(person.faction);
    _level->Show(person.level > 0);
    _level->SetText(std::to_string(person.level));
    // The avatar is set only when the person changes, not on each redraw. With no avatar yet the
    // exchange isn't reached, so _figure stays as it was and the picture is still set when the
    // avatar arrives.
    if (person.avatar && std::exchange(_figure, person.id) != person.id)
        _avatar->SetAvatar(*person.avatar, person.faction);
}

void PlayerInfo::ShowNumbers() {
    const Friend* one = _all->Find(_id);
    const auto show = [](Slot<Node>& group, Slot<Grid>& cells, const std::vector<PlayerNumber>& numbers) {
        group->SetActive(!numbers.empty());
        cells->Show<PlayerNumberCell>(numbers.size(),
                                      [&](PlayerNumberCell& cell, size_t i) { cell.Show(numbers[i]); });
    };
    std::vector<PlayerNumber> milestones;
    const auto game = _games->Find(_gameId);
    // A place below 0 means that the game, or the player in it, isn't found; the milestones stay
    // empty and their group is hidden.
    if (const int place = game ? PlaceOf(*game, _id) : -1; place >= 0)
        for (const Milestone& one : kMilestones)
            milestones.push_back(
                {one.icon, one.text, NumberText(one.of(game->sorted_player_records(place)))});
    show(_gameGroup, _milestones, milestones);
    show(_numberGroup, _numbers,
         NumbersOf(*_record, one && one->toMe ? std::optional(one->toMe->completed_trades()) : std::nullopt));
}

void PlayerInfo::ShowBanner() {
    _banner->Host().SetActive(_record->has_banner() &&
                              _gameMaster->IsFeatureEnabled(FeatureFlags::ACHIEVEMENTS_V2));
    std::vector<const Inventory::AchievementStatusProto*> achievements;
    // These point into _record and hold only until it is cleared or overwritten.
    for (const auto& status : _record->achievement_statuses()) achievements.push_back(&status);
    _banner->Show(_record->banner(), _record->faction(), achievements);
}

// --- Boxes

void PlayerInfo::ShowExchange(const Friend& person) {
    _heartsButton->SetText(std::to_string(person.hearts));
    const TradeState state = _all->StateOf(person);
    // Once the trade is complete both boxes show their kind, whatever the status of each.
    const bool areSent = state.status == TradeStatus::Complete;
    ShowBox(*_mine, *_mineText, person.BoxFromMe(), areSent);
    ShowBox(*_theirs, *_theirsText, person.BoxToMe(), areSent);
    ShowCrate(person.BoxToMe());
    struct Step {
        const char *action, *hint;
        bool isOpen;
    };
    static constexpr Step kSteps[] = {
        {"Send a box", "", false},
        {"Choose a box", "Boxes make friends: both get what is in them.", true},
        {"Answer with a box", "Send one of another kind, and theirs opens.", true},
        {"Open their box", "Both boxes are on their way.", true},
        {"Send a box", "Trade is pending.", false},
        {"Send a box", "Only one trade allowed per day.", false}};
    // The status is the index, so the steps must stay in the order of TradeStatus: value 2 gives
    // "Answer with a box", which can be tapped.
    const Step& step = kSteps[size_t(state.status)];
    _actionButton->SetTextKey(step.action);
    _actionButton->SetInteractable(step.isOpen);
    std::string more;
    if (state.status == TradeStatus::Sent)
        more = _texts->GetTextByKey("Waiting for your friend to complete the trade with a Trade Item.");
    if (state.status == TradeStatus::Cooldown) {
        more =
            _texts->Format("Trading will resume at {0}.",
                           DailyResetText(int(_gameMaster->PlayerProperties().daily_stats_starting_hour())));
        _pause->Show();
        _pause->SetTimeRemaining(
            std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(state.seconds)));
    }
    Say(step.hint, more);
}

void PlayerInfo::ShowBox(Picture& picture, Label& text, const TradeBoxProto* box, bool isSent) {
    // The kind is shown only for a box that has been sent; otherwise there is a plain crate and
    // "Nothing yet".
    isSent |= box && box->status() == TradeBoxProto::SENT;
    const Good* good = box && isSent ? GoodOf(box->resource_type()) : nullptr;
    picture.SetIcon(good ? good->icon : "crate");
    text.SetText(good ? _texts->GetResourceText(good->type) : _texts->GetTextByKey("Nothing yet"));
}

// The friend's box stands beside them until it is opened.
void PlayerInfo::ShowCrate(const TradeBoxProto* box) {
    const std::string uid = box && box->status() == TradeBoxProto::SENT ? box->uid() : "";
    // Without a figure this returns before the exchange, so the uid isn't noted and a later call
    // tries again. The same uid leaves the box standing, and the motion isn't played again at
    // every redraw.
    if (!_avatar->CharacterContainer() || std::exchange(_crateUid, uid) == uid) return;
    if (_crate) _crate->Host().Destroy();
    // An empty uid means that no box waits, so it ends once the old one is cleared away.
    if (uid.empty()) return;
    Node& place = _avatar->CharacterContainer()->Host().AddChild("TradeBox");
    place.SetLocalPosition({2.4f, 0.5f, 1});
    place.SetLocalRotation(FromEuler({0, 25, 0}));
    place.SetLocalScale(glm::vec3(0.4f));
    _crate = place.Add<CollectibleTradeboxVisuals>();
    _crate->SetResource(box->resource_type());
    Play("Tradebox_Received");
}
void PlayerInfo::Play(const char* motion) {
    if (_avatar->CharacterContainer()) _avatar->CharacterContainer()->CharacterAnimator().Play(motion);
}

Task<> PlayerInfo::Act() {
    _failure = nullptr;
    const Friend* one = _all->Find(_id);
    if (!one)
        co_await Befriend();
    else if (_all->StateOf(*one).status == TradeStatus::Complete)
        co_await OpenTheirs();
    else
        co_await Give();
}

// Whoever answers a box may open it at once.
Task<> PlayerInfo::Give() {
    const std::string uid = co_await Ask<ChooseTradeBox>(*this, _id);
    if (uid.empty()) co_return;
    const auto send = [&] { return _trades->SendTrade(_id, uid); };
    const auto reply = co_await _deals->Make(send);
    // The refresh may replace the list, so the friend is looked up only afterwards.
    co_await _all->Refresh();
    // An answer may get lost: where the box is tells.
    const Friend* one = _all->Find(_id);
    const auto* sent = one ? one->BoxFromMe() : nullptr;
    // A lost answer counts as success if the refreshed list has the same uid in the player's own
    // box; only when both signs are missing is the box called unsent.
    if (!reply.Success() && !(sent && sent->uid() == uid)) {
        _failure = "They didn't get it. Your box is still yours.";
        ShowPerson();
        ShakePosition(_mine->Host(), {40, 0, 0}, 0.5f, 10, 45);
        co_return;
    }
    PunchScale(_mine->Host(), glm::vec3(0.3f), 0.5f, 4);
    _steps->AddPlayerCompletedTutorialStep("HAS_SENT_TRADE");
    if (one && _all->StateOf(*one).status == TradeStatus::Complete) co_await OpenTheirs();
}

Task<> PlayerInfo::OpenTheirs() {
    const Friend* one = _all->Find(_id);
    if (!one || !one->BoxToMe()) co_return;
    // A copy, because Follow may refresh Friends while the dialogs are open, and a pointer into
    // the list might not survive that.
    auto box = std::make_shared<const TradeBoxProto>(*one->BoxToMe());
    const bool isWanted = co_await Ask<TradeBoxView>(*this, box, false);
    if (!isWanted) co_return;
    // Either kind of card being full stops it before the box is opened.
    if (_inventoryManager->ResourceCardsFull() || _inventoryManager->DevCardsFull())
        co_return co_await Ask<NoRoomForBox>(*this);
    const auto open = [&] { return _trades->OpenTrade(_id, box->uid()); };
    const auto nothingMore = [] {};
    const auto reply = co_await _deals->Make(open, nothingMore, RewardsShown::Later, Proof::Gain);
    _deals->TellIfLost(reply);
    if (reply.Success()) {
        const std::vector<Gift> contents = ContentsOf(Scope(), reply->rewards());
        const Rarity::Rarity rarity = RarityOf(reply->rewards());
        Play("Tradebox_Open");
        if (_crate) co_await ShakeRotation(_crate->Host(), {12, 12, 12}, 0.8f);
        co_await Ask<TradeBoxContents>(*this, contents, rarity);
        // Goes out after the dialog has ended, in keeping with RewardsShown::Later above.
        Fire(RewardsCollectedSignal{reply->rewards(), RewardsCollectedSignal::ScreenSpace});
    }
    co_await _all->Refresh();
}

Task<> PlayerInfo::Befriend() {
    bool isDone;
    // If they have asked already, their invitation is accepted instead of sending another back.
    if (std::ranges::count(_all->Invitations(), _id, &Acquaintance::id)) {
        auto reply = co_await _social->AcceptFriendInvite(_id);
        isDone = bool(Accepted(std::move(reply), ""));
    } else {
        const std::vector<std::string> ids{_id};
        const auto reply = co_await _social->SendBatchFriendInvite(ids);
        isDone = !reply.IsLost();  // a refusal has been told
    }
    co_await _all->Refresh();
    // The refreshed lists overrule a lost answer: whoever is now asked or a friend gets no failure
    // text. ShowPerson then draws the outcome even if the lists are unchanged.
    if (!isDone && !_all->HasAsked(_id)) _failure = "The server could not do that. Please try again.";
    ShowPerson();
}

Task<> PlayerInfo::Remove() {
    const bool isGone = co_await Ask<RemoveFriend>(*this, _id);
    // The screen stays if the dialog ends without a removal.
    if (isGone) GoBack();
}

}  // namespace Orvex
