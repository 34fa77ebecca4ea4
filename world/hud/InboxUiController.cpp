#include "world/hud/InboxUiController.h"

#include "economy/rewards/Gifts.h"
#include "engine/text/Format.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "services/NewsApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "world/hud/HudSignals.h"
#include "world/hud/LimitNotification.h"

namespace Orvex {

static const ShownBy<InboxUiController> kRow{kInbox, {.title = "Inbox", .icon = "mail"}};

static std::string DateOf(const InboxItem& item) {
    if (item.Timestamp() == 0) return "";
    return Format("{0:D}", DateTime{std::chrono::seconds(item.Timestamp())});
}

void InboxRow::Show(const std::string& subject, const std::string& date, bool isNew) {
    SetStyle(isNew ? "button item picked" : "button item");
    SetIcon(isNew ? "mail" : "mailOpen");
    SetText("<b>" + subject + "</b>" + (date.empty() ? "" : "\n<size=80%>" + date + "</size>"));
    SetAlign(TextAlign::Start);
}

void InboxUiController::OnCreate() {
    _letter->Hide();
    OnTap(_backButton, [this] { OnBackKey(); });
    OnTap(_closeButton, [this] { OnBackKey(); });
    OnTap(_prevButton, [this] { Step(-1); });
    OnTap(_nextButton, [this] { Step(1); });
    OnTap(_claimButton, &InboxUiController::Claim);
    OnTap(_deleteButton, &InboxUiController::Delete);
    Gather();
    Load();
}

void InboxUiController::OnBackKey() {
    if (!_letter->Host().Active()) return GoBack();
    _letter->Hide();
}

Task<> InboxUiController::Load() {
    co_await _news->GetAllNewsPosts();
    co_await _harvest->GetAllLootPackages();
    Gather();
}

// The letter that is open stays so.
void InboxUiController::Gather() {
    const std::string open = _current < _items.size() ? _items[_current].Id() : "";
    _items.clear();
    for (const auto& message : _inventory->Held().All<Inventory::PrivateMessageProto>())
        if (message.read_status() != Event::DELETED) _items.push_back({.message = message});
    for (const auto& post : _news->LastResponse->news_posts()) _items.push_back({.post = post});
    std::ranges::sort(_items, std::greater(), [](const InboxItem& item) {
        const int level = item.message ? int(item.message->additional_contents().level()) : 0;
        return std::tuple(item.Timestamp(), level, item.Id());
    });
    const auto found = std::ranges::find(_items, open, &InboxItem::Id);
    if (found != _items.end())
        _current = size_t(found - _items.begin());
    else
        _letter->Hide();  // it has gone
    _empty->Show(_items.empty());
    _list->Show<InboxRow>(_items.size(), [this](InboxRow& row, size_t index) {
        const InboxItem& item = _items[index];
        row.Show(Read(item).subject, DateOf(item), IsNew(StatusOf(item), item.LootPackage()));
        row.Clicked.Clear();
        row.Clicked.Add(*this, [this, index] { Open(index); });
    });
}

Letter InboxUiController::Read(const InboxItem& item) const {
    if (item.message) return LetterOf(Scope(), *item.message);
    return {item.post->name(), "", item.post->contents(), item.post->header_image_url()};
}

int InboxUiController::StatusOf(const InboxItem& item) const {
    return item.message ? item.message->read_status() : Orvex::StatusOf(*item.post, *_inventory);
}

Task<> InboxUiController::MarkAsRead() {
    const InboxItem item = _items[_current];
    if (StatusOf(item) >= Event::READ) co_return;
    const auto call = item.message ? _news->SetPrivateMessageStatus(item.message->uid(), Event::READ)
                                   : _news->SetNewsPostStatus(item.post->id(), Event::READ);
    co_await _deals->Follow(call);
    Gather();
}

void InboxUiController::Step(int by) {
    if (!_items.empty()) Open((_current + _items.size() + size_t(by)) % _items.size());
}

void InboxUiController::Open(size_t index) {
    _current = index;
    const InboxItem& item = _items[index];
    const Letter letter = Read(item);
    _letter->Show();
    _title->SetText(letter.subject);
    _date->SetText(DateOf(item));
    _date->Show(letter.sender.empty());  // signed letters are dated
    _sender->Show(!letter.sender.empty());
    _sender->SetText(letter.sender);
    _text->SetText(letter.text);
    _seal->Show(!letter.icon.empty());
    _seal->SetIcon(letter.icon);
    const bool hasPicture = letter.pictureUrl.starts_with("http");
    _picture->Show(hasPicture);
    if (hasPicture) _picture->LoadImage(letter.pictureUrl);
    _prevButton->Show(index > 0);
    _nextButton->Show(index + 1 < _items.size());
    _deleteButton->Show(item.message.has_value());
    ShowRewards(item);
    MarkAsRead();
}

void InboxUiController::ShowRewards(const InboxItem& item) {
    const Loot::LootPackageProto* loot = _harvest->FindLootPackage(item.LootPackage());
    const bool isRedeemed = IsRedeemed(item), canClaim = loot && !isRedeemed;
    const bool isFull = canClaim && LimitNotification::ShouldShow(Scope(), *loot);
    ShowGifts(*_rewards, canClaim ? GiftsOf(Scope(), *loot) : std::vector<Gift>());
    _claimButton->Show(canClaim);
    _claimButton->SetInteractable(!isFull);
    _notice->Show(isFull || (loot && isRedeemed));
    _notice->SetTextKey(isFull ? "Your backpack is full." : "Claimed");
}

Task<> InboxUiController::Claim() {
    const InboxItem item = _items[_current];
    _claimButton->SetInteractable(false);
    co_await _deals->Make([&] {
        return item.message ? _news->SetPrivateMessageStatus(item.message->uid(), Event::REDEEMED)
                            : _news->SetNewsPostStatus(item.post->id(), Event::REDEEMED);
    });
    Gather();
    if (_current < _items.size()) ShowRewards(_items[_current]);
}

Task<> InboxUiController::Delete() {
    const std::string uid = _items[_current].message->uid();
    _letter->Hide();
    co_await _deals->Follow(_news->RemovePrivateMessage(uid));
    Gather();
}

}  // namespace Orvex
