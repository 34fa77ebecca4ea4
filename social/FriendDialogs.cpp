/*
 * Runs the dialogs around a friendship as coroutines that fill their widgets, wait for a press and
 * return the outcome. Those about one person take an id, look it up in Friends and end at once if
 * nobody is found. RemoveFriend asks the server itself and reads the result from the refreshed
 * list, while ChooseTradeBox just returns a uid and leaves the sending to its caller.
 */
#include "social/FriendDialogs.h"

#include "app/localization/LocalizationManager.h"
#include "avatar/ProfileTextureGenerator.h"
#include "economy/Goods.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/social/Social.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/social/SocialApi.h"

namespace Orvex {

using Inventory::TradeBoxProto;

Task<> FriendsGuide::Run() { co_await Choice(*_closeButton); }

// --- Hearts

class FriendHearts::Level : public Component {
public:
    void Show(int level, bool isReached, bool isNow, const std::string& text) {
        _face->SetStyle(isNow ? "item picked" : "item");
        _level->SetText(std::to_string(level));
        _level->SetAlpha(isReached ? 1 : 0.4f);
        _text->SetText(text);
    }

private:
    Slot<Panel> _face{this, "face"};
    Slot<Label> _level{this, "level"}, _text{this, "text"};
};

// Rounds up: 10 missing points at 3 a trade make (10 + 2) / 3 = 4 trades. Points beyond the goal
// count as none missing, and a reward below 1 is taken as 1, which also keeps the division from
// failing.
int TradesToNextHeart(const Friend& one, int pointsPerTrade) {
    const int points = std::max(one.nextPoints - one.points, 0), step = std::max(pointsPerTrade, 1);
    return (points + step - 1) / step;
}

Task<> FriendHearts::Run(std::string friendId) {
    constexpr int kLevels = 5;
    const Friend* one = _all->Find(friendId);
    if (!one) co_return;
    const int trades = TradesToNextHeart(*one, int(_gameMaster->PerPlayerTradeXp()));
    _levels->Show<Level>(size_t(kLevels), [&](Level& row, size_t i) {
        const int level = int(i) + 1;
        const bool isReached = one->hearts >= level;
        // With 2 hearts, rows 1 and 2 are reached, row 3 tells the trades that are left, and rows
        // 4 and 5 are just locked.
        row.Show(level, isReached, one->hearts == level,
                 isReached                 ? _texts->GetTextByKey("Reached")
                 : level > one->hearts + 1 ? _texts->GetTextByKey("Locked")
                 : trades > 1 ? _texts->Format("Locked <i>({0} more trades remaining)</i>", trades)
                              : _texts->Text("Locked <i>(one more trade)</i>"));
    });
    co_await Choice(*_closeButton);
}

Task<bool> RemoveFriend::Run(std::string friendId) {
    const Friend* one = _all->Find(friendId);
    const FriendElsewhere* other = _all->FindElsewhere(friendId);
    if (!one && !other) co_return false;
    _title->SetText(
        _texts->Format("Do you no longer want to be friends with {0}?", one ? one->name : other->name));
    // Somebody from the list of friends elsewhere has no level or hearts to show, so the row is
    // hidden and the title alone names them.
    _person->Host().SetActive(one);
    if (one) {
        _person->Show(*one, Host().Create<ProfileTextureGenerator>(),
                      _texts->Format("Level {0}", one->level));
        _person->hearts->Show();
        _person->hearts->SetText(std::to_string(one->hearts));
    }
    // Looks the id up anew each time. Refresh replaces the lists, so `one` and `other` must not be
    // used once the loop has waited for it.
    const auto isFriend = [&] { return _all->Find(friendId) || _all->FindElsewhere(friendId); };
    while (isFriend()) {
        const Button* answer = co_await Choice(*_primaryButton, *_secondaryButton);
        if (answer != &*_primaryButton) co_return false;
        _primaryButton->SetInteractable(false);
        co_await _social->RemoveFriend(friendId);
        // The list decides whether it worked, not the answer to the removal. If the refresh fails,
        // the old list stays, the friend is still found and the question remains open for another
        // try.
        co_await _all->Refresh();
        _primaryButton->SetInteractable(true);
        if (isFriend()) _text->SetTextKey("The server could not do that. Please try again.");
    }
    co_return true;
}

// --- Boxes

void TradeBoxRow::Show(const TradeBoxProto& box) {
    const Good* good = GoodOf(box.resource_type());
    _icon->SetIcon(good ? good->icon : "crate");
    name->SetText(good ? _texts->GetResourceText(good->type) : "");
    _place->ShowImage(box.poi_image_url());
    note->Show(!box.poi_name().empty());
    note->SetText(box.poi_name() + (box.poi_address().empty() ? "" : "\n" + box.poi_address()));
    face->SetInteractable(true);
    face->Clicked.Clear();
}

Task<> NoRoomForBox::Run() {
    const auto& limits = _inventory->Held().Get<Inventory::PlayerStatsProto>().limits();
    const auto show = [](Label& room, int held, int most) {
        room.SetText(std::to_string(held) + "/" + std::to_string(most));
        // A pocket that is exactly full already counts as lacking room: 30/30 is marked, 29/30 is
        // not.
        room.SetStyle(held >= most ? "chip lacks" : "chip");
    };
    show(*_resources, TotalResourceCards(_inventory->Balances()), limits.resource_limit());
    show(*_cards, _inventoryManager->DevCardAffectsLimitCount(), limits.dev_card_limit());
    show(*_games, _inventoryManager->MinigameCount(), limits.minigame_card_limit());
    _resourcesFull->Show(_inventoryManager->ResourceCardsFull());
    _cardsFull->Show(_inventoryManager->DevCardsFull());
    co_await Choice(*_closeButton);
}

Task<std::string> ChooseTradeBox::Run(std::string friendId) {
    const Friend* one = _all->Find(friendId);
    if (!one) co_return "";
    const TradeBoxProto* theirs = one->BoxToMe();
    std::vector<const TradeBoxProto*> boxes;
    for (const TradeBoxProto& box : _inventory->Held().All<TradeBoxProto>()) boxes.push_back(&box);
    SortForFriend(boxes, one->prefers, theirs);
    std::string chosen;
    const Good* wish = GoodOf(one->prefers);  // none before they were looked at
    _wish->Show(wish);
    if (wish) _wish->SetIcon(wish->icon);
    _noBoxes->Show(boxes.empty());
    _boxes->Show<TradeBoxRow>(boxes.size(), [&](TradeBoxRow& row, size_t i) {
        const TradeBoxProto& box = *boxes[i];
        // Has to come first: it resets the note, makes the face pressable and clears its handlers,
        // which the lines below then change for this friend.
        row.Show(box);
        // A box can be both blocked and liked; the reason for the block is then the note that
        // shows.
        const bool isBlocked = IsSameAsTheirs(box, theirs), isLiked = box.resource_type() == one->prefers;
        if (isBlocked || isLiked) row.note->Show();
        if (isBlocked)
            row.note->SetText(_texts->Format("You cannot trade {0} for {0}.", row.name->Text()));
        else if (isLiked)
            row.note->SetTextKey("They like this");
        row.face->SetInteractable(!isBlocked);
        // The uid is copied because a press comes during the wait below, when the inventory behind
        // `box` may have changed.
        row.face->Clicked.Add(*this, [&chosen, uid = box.uid()] { chosen = uid; });
    });
    // Kept as a task so that closing can be watched together with `chosen`. After closing,
    // `chosen` is still empty, which means no box.
    const Task<Button*> leaving = Choice(*_closeButton);
    co_await Until([&] { return !chosen.empty() || !leaving.Running(); });
    // The handlers write to the local `chosen`, so they have to go before this coroutine ends and
    // takes it along.
    for (TradeBoxRow* row : _boxes->Host().GetAllInChildren<TradeBoxRow>()) row->face->Clicked.Clear();
    co_return chosen;
}

}  // namespace Orvex
