#include "world/hud/InboxUiController.h"

#include "economy/rewards/Gifts.h"
#include "engine/device/Device.h"
#include "engine/text/Format.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "services/NewsApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"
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
    OnTap(_linkButton, &InboxUiController::FollowLink);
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
    const auto& player = _player->Player();
    for (const auto& post : _news->LastResponse->news_posts())
        _items.push_back(
            {.post = post,
             .rich = RichPost::Read(post.contents(), player.nickname(), _player->PlayerFaction())});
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
    const RichPost& rich = item.rich;
    if (!rich.isRich)
        return {item.post->name(), "", WithNickname(item.post->contents(), _player->Player().nickname()),
                item.post->header_image_url()};
    return {rich.header.empty() ? item.post->name() : rich.header, rich.preHeader, rich.content, rich.heroUrl,
            rich.sprite};
}

int InboxUiController::StatusOf(const InboxItem& item) const {
    if (item.message) return item.message->read_status();
    const bool isTaken =
        item.rich.isSeasonReward && _inventoryManager->IsTutorialStepCompleted(item.rich.tutorialKey);
    return isTaken ? int(Event::REDEEMED) : Orvex::StatusOf(*item.post, *_inventory);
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
    _linkButton->Show(!item.rich.ctaUrl.empty());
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
    if (item.rich.isSeasonReward)
        co_await ClaimSeasonReward(item);
    else
        co_await _deals->Make([&] {
            return item.message ? _news->SetPrivateMessageStatus(item.message->uid(), Event::REDEEMED)
                                : _news->SetNewsPostStatus(item.post->id(), Event::REDEEMED);
        });
    Gather();
    if (_current < _items.size()) ShowRewards(_items[_current]);
}

// It counts as taken only once the player has it.
Task<> InboxUiController::ClaimSeasonReward(InboxItem item) {
    const auto reply =
        co_await _deals->Make([&] { return _inventoryApi->GrantTutorialLootById(item.rich.teamLootPack); });
    if (!reply.Success()) co_return;
    _inventoryApi->AddPlayerCompletedTutorialStep(item.rich.tutorialKey);
    co_await _deals->Follow(_news->SetNewsPostStatus(item.post->id(), Event::REDEEMED));
}

// Posts come from outside: only web addresses are opened.
void InboxUiController::FollowLink() {
    const std::string& url = _items[_current].rich.ctaUrl;
    if (url.starts_with("https://") || url.starts_with("http://")) _device->OpenUrl(url);
}

Task<> InboxUiController::Delete() {
    const std::string uid = _items[_current].message->uid();
    _letter->Hide();
    co_await _deals->Follow(_news->RemovePrivateMessage(uid));
    Gather();
}

}  // namespace Orvex
