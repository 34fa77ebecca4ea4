/*
 * Lets the player pick an item from InboxList, read it, claim what came with it and step to its
 * neighbours. A chosen id leads through Gather, which fetches _items anew, to Read, which fills
 * the letter and marks it as read. _current is an index into _items, so Gather finds the open item
 * again by its id after each fetch; an index equal to the size means that there is none.
 */
#include "world/hud/InboxUiController.h"

#include "app/widgets/ButtonBurstVFX.h"
#include "app/widgets/RarityVisuals.h"
#include "economy/rewards/Gifts.h"
#include "engine/device/Device.h"
#include "engine/text/Culture.h"
#include "engine/text/Format.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "services/inventory/HarvestApi.h"
#include "world/hud/HudSignals.h"
#include "world/hud/LimitNotification.h"

namespace Orvex {

static const ShownBy<InboxUiController> kRow{kInbox, {.title = "Inbox", .icon = "mail"}};

void InboxUiController::OnCreate() {
    _letter->Hide();
    _list->ShowLevels();
    _list->Selected.Add(*this, [this](const std::string& id) {
        Gather();
        Read(size_t(std::ranges::find(_items, id, &InboxItem::Id) - _items.begin()));
    });
    OnTap(_backButton, [this] { OnBackKey(); });
    OnTap(_closeButton, [this] { OnBackKey(); });
    OnTap(_prevButton, [this] { Step(-1); });
    OnTap(_nextButton, [this] { Step(1); });
    OnTap(_claimButton, &InboxUiController::Claim);
    OnTap(_deleteButton, &InboxUiController::Delete);
    OnTap(_linkButton, &InboxUiController::FollowLink);
}

void InboxUiController::OnOpen(const std::string& id) {
    // Stored before Selected runs, since Gather and Read both ask IsFromJournal.
    _openedWithId = id;
    if (IsFromJournal()) _list->Selected.Run(id);
}

void InboxUiController::OnBackKey() {
    // From the journal, one step back leaves the screen. Otherwise the first closes the letter,
    // and the next one leaves.
    if (IsFromJournal() || !_letter->Host().Active()) return GoBack();
    _letter->Hide();
}

// The letter that is open stays so, unless it has gone.
void InboxUiController::Gather() {
    const std::string open = _current < _items.size() ? _items[_current].Id() : "";
    _items = _inbox->Items(!IsFromJournal());
    const auto found = std::ranges::find(_items, open, &InboxItem::Id);
    _current = size_t(found - _items.begin());
    if (found == _items.end() && _letter->Host().Active()) OnBackKey();
}

Task<> InboxUiController::MarkAsRead() {
    co_await _inbox->MarkAsRead(_items[_current]);
    Gather();
}

void InboxUiController::Step(int by) {
    // size_t(-1) wraps round, and the added size brings the sum back into range: with 5 items, -1
    // from 0 gives (0 + 5 - 1) % 5 = 4.
    if (!_items.empty()) Read((_current + _items.size() + size_t(by)) % _items.size());
}

void InboxUiController::Read(size_t index) {
    if (index >= _items.size()) return OnBackKey();  // it has gone
    _current = index;
    const InboxItem& item = _items[index];
    const Letter letter = _inbox->Read(item, !IsFromJournal());
    _letter->Show();
    _title->SetText(letter.subject);
    _date->SetText(item.Timestamp() ? Format("{0:D}", DateTime{std::chrono::seconds(item.Timestamp())}) : "");
    _date->Show(!letter.isDated);
    _sender->Show(!letter.sender.empty());
    _sender->SetText(letter.sender);
    _text->SetText(letter.text);
    _seal->Show(!letter.icon.empty());
    _seal->SetIcon(letter.icon);
    _rank->Show(letter.rank > 0);
    _rank->SetIcon(letter.rank ? "rank" + std::to_string(letter.rank) : "");
    _rank->SetColor(UI::RarityColors::GetRarityColor(
        *Ui::In(Scope()).theme, Rarity::Rarity(std::min<uint32_t>(letter.rank, Rarity::LEGENDARY))));
    _picture->ShowImage(letter.pictureUrl);
    _prevButton->Show(index > 0);
    _nextButton->Show(index + 1 < _items.size());
    _linkButton->Show(!item.rich.ctaUrl.empty());
    ShowRewards(item);
    // Comes last, because its Gather replaces _items, to which item refers.
    MarkAsRead();
}

void InboxUiController::ShowRewards(const InboxItem& item) {
    const Loot::LootPackageProto* loot = _harvest->FindLootPackage(item.LootPackage());
    // Owed means that a package is named and not yet redeemed; to be claimed it must also be
    // found. One that is owed but not found brings the last of the three notices. A full backpack
    // only adds a notice and leaves the button usable.
    const bool isRedeemed = item.status >= Event::REDEEMED,
               isOwed = !item.LootPackage().empty() && !isRedeemed, canClaim = loot && isOwed;
    const bool isFull = canClaim && LimitNotification::ShouldShow(Scope(), *loot);
    ShowGifts(*_rewards, loot ? GiftsOf(Scope(), *loot) : std::vector<Gift>());
    _claimButton->Show(canClaim);
    _claimButton->SetInteractable(true);
    _notice->Show(isFull || isOwed != canClaim || (loot && isRedeemed));
    _notice->SetTextKey(isFull       ? "Your backpack is full."
                        : isRedeemed ? "Rewards claimed"
                                     : "That did not work. Please try again.");
    _deleteButton->Show(!isOwed);
}

Task<> InboxUiController::Claim() {
    _claimButton->SetInteractable(false);
    // The parent holds the burst, as the button itself may be hidden after the claim. The place is
    // tested again when the callback runs, since it can be gone by then.
    const Ref<Node> place = _claimButton->Host().Parent();
    const std::function<void()> celebrate = [place] {
        if (place) place->Create<ButtonBurstVFX>();
    };
    co_await _inbox->Claim(_items[_current], celebrate);
    Gather();
    if (_current < _items.size()) ShowRewards(_items[_current]);
}

// Posts come from outside: only web addresses are opened.
void InboxUiController::FollowLink() {
    // Compared in lower case, since a scheme may be written in capitals, but opened as given,
    // since the rest of an address can depend on case.
    const std::string &url = _items[_current].rich.ctaUrl, lower = ToLower(url);
    if (lower.starts_with("https://") || lower.starts_with("http://")) _device->OpenUrl(url);
}

Task<> InboxUiController::Delete() {
    // A copy, so that it outlasts changes to _items; the letter closes without waiting for the
    // call.
    const InboxItem item = _items[_current];
    OnBackKey();
    co_await _inbox->Delete(item);
}

}  // namespace Orvex
