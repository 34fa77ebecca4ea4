/*
 * Gathers private messages, news posts and locally made welcome letters into one sorted list, and
 * carries out reading, deleting and claiming. Items builds the list anew at each call and merges
 * what the server says of an item with the marks this device stored under its id. Posts come from
 * the last news response, which Fetch renews. Claim takes one of three ways: a change of status
 * for ordinary items, a tutorial grant for a welcome letter, or a grant by package for a season
 * reward.
 */
#include "world/hud/Inbox.h"

#include "app/localization/LocalizationManager.h"
#include "engine/device/StoredSettings.h"
#include "guide/QuestChainController.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/NewsApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "world/hud/HudSignals.h"
#include "world/hud/LimitNotification.h"

namespace Orvex {

using Inventory::PlayerStatsProto, Inventory::PrivateMessageProto;

// Who played before some things were there gets them with a letter, which only this device knows.
struct Inbox::Welcome {
    const char *uid, *lootPackage;
    const char* grant;  // what the server calls it
    const char* step;   // is done once the player has it
    const char *title, *text;
    const char* icon;
    std::optional<FeatureFlags> feature = {};
};
// Rows fill the fields by position, so the order of the fields must not change without the rows. A
// row without a feature depends on no flag.
const Inbox::Welcome Inbox::kWelcomes[] = {
    {"EXISTING_USER_SOLO_SETTLEMENT", "54be944b", Known::Loot.MoveSoloSettlement,
     "EXISTING_USER_GRANT_PERSONAL_SETTLEMENT", "New Personal Settlements are here!",
     "As an experienced Explorer, please enjoy this free Personal Settlement card.", "townHall"},
    {"EXISTING_USER_EXPLORER_POINT", "e0b7037b", Known::Loot.FirstExplorerPoints, "EXPLORER_POINTS_INTRO",
     "A gift for explorers", "You have come a long way. These explorer points are for you.", "explorerPoint",
     FeatureFlags::EXPLORER_POINTS},
    {"EXISTING_USER_PPP", "916c7a5e", Known::Loot.MoveGarden, "EXISTING_USER_GRANT_PERSONAL_PARK_PLAY",
     "Your own garden", "New: play this card to grow a garden wherever you walk.", "grow",
     FeatureFlags::PERSONAL_PARK_PLAY},
};

// For a season reward the package named in the post's text wins over the post's own. The reference
// points into the item and lives no longer than it.
const std::string& InboxItem::LootPackage() const {
    if (rich.isSeasonReward) return rich.teamLootPack;
    return post ? post->loot_package_id() : message->loot_package_id();
}

// Welcome letters carry this time, so their date stays the same until the service is created
// again.
void Inbox::OnCreate() { _since = Utils::Epoch::CurrentLong(); }

bool Inbox::IsMissing(const Welcome& welcome) const {
    if (_inventoryManager->IsTutorialStepCompleted(MainTutorialSteps::CORE_FTUE)) return false;
    if (welcome.feature && !_gameMaster->IsFeatureEnabled(*welcome.feature)) return false;
    const auto& granted = _inventory->Held().Get<PlayerStatsProto>().tutorial_loot_collected();
    if (std::ranges::count(granted, welcome.grant)) return false;
    // Explorer points wait for their gate; the other welcomes go to players on the old main quest.
    return welcome.feature == FeatureFlags::EXPLORER_POINTS
               ? Scope().Get<PlayerProfileManager>().IsOpen(Gate::ExplorerPoints)
               : _chain->Version() == MainQuestVersion::Old;
}

std::vector<InboxItem> Inbox::Items(bool withLevels, const std::set<std::string>& deleted) const {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    const auto told = [&texts](const std::string& key, const std::string& text) {
        return key.empty() ? text : texts.GetTextWithFallback(key, text);
    };
    std::vector<InboxItem> items;
    for (const auto& message : _inventory->Held().All<PrivateMessageProto>())
        if (withLevels || !message.additional_contents().has_level())
            items.push_back({.message = message, .status = message.read_status()});
    for (const auto& post : _news->LastResponse->news_posts()) {
        const auto* taken = _inventory->Held().Find<Inventory::RedeemedPostRewardProto>(post.id());
        InboxItem item{.post = post, .status = taken ? taken->read_status() : Event::NO_STATUS};
        // Translated before RichPost::Read parses it, since the markup sits in the contents and
        // the translation replaces them.
        item.post->set_name(told(post.name_loc_key(), post.name()));
        item.post->set_contents(told(post.contents_loc_key(), post.contents()));
        item.rich = RichPost::Read(item.post->contents(), _playerApi->Player().nickname(),
                                   _playerApi->PlayerFaction());
        // The finished step shows that the reward was taken even if the post's own status never
        // got through; max can only raise the status.
        if (item.rich.isSeasonReward && _inventoryManager->IsTutorialStepCompleted(item.rich.tutorialKey))
            item.status = std::max<int>(item.status, Event::REDEEMED);
        items.push_back(std::move(item));
    }
    // Goes before the erasing, so that items deleted on this device leave the list even if the
    // server doesn't know yet.
    for (InboxItem& item : items) item.status = StatusOf(item);
    std::erase_if(items, [&](const InboxItem& item) {
        return item.status == Event::DELETED && !deleted.contains(item.Id());
    });
    // Added after the stored marks were applied, so these stay unread in the list until IsMissing
    // turns false.
    for (const Welcome& welcome : kWelcomes) {
        if (!IsMissing(welcome)) continue;
        PrivateMessageProto letter;
        letter.set_uid(welcome.uid);
        letter.set_loot_package_id(welcome.lootPackage);
        letter.set_publish_time(_since);
        items.push_back({.message = letter, .status = Event::UNREAD});
    }
    // Comparing the tuples downwards puts the newest first. At the same time stamp a letter for
    // level 12 comes before one for level 11, posts count as level 0, and the id at the end
    // settles what is still equal.
    std::ranges::stable_sort(items, std::greater(), [](const InboxItem& item) {
        const int level = item.message ? int(item.message->additional_contents().level()) : 0;
        return std::tuple(item.Timestamp(), level, item.post ? item.post->name() : item.message->title(),
                          item.Id());
    });
    return items;
}

Letter Inbox::Read(const InboxItem& item, bool isFormal) const {
    if (item.post) {
        const RichPost& rich = item.rich;
        if (!rich.isRich)
            return {item.post->name(), "",
                    WithNickname(item.post->contents(), _playerApi->Player().nickname()),
                    item.post->header_image_url()};
        return {rich.header.empty() ? item.post->name() : rich.header, rich.preHeader, rich.content,
                rich.heroUrl, rich.sprite};
    }
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    // Items gives a welcome letter only an id, a package and a time, so its words come from the
    // table and not from LetterOf.
    for (const Welcome& welcome : kWelcomes)
        if (item.Id() == welcome.uid)
            return {texts.Text(welcome.title), "", texts.Text(welcome.text), "", welcome.icon};
    return LetterOf(Scope(), *item.message, isFormal);
}

Task<bool> Inbox::Fetch() {
    const auto news = co_await _news->GetAllNewsPosts();
    co_await _harvest->GetAllLootPackages();
    co_return news.Success();
}

static auto SetStatus(NewsApi& news, const InboxItem& item, Event::MessageReadStatus status) {
    return item.post ? news.SetNewsPostStatus(item.Id(), status)
                     : news.SetPrivateMessageStatus(item.Id(), status);
}

// --- What this device remembers

static constexpr const char *kSeen = ".seen", *kRead = ".read", *kDeleted = ".deleted";

// Gifts wait for the player, read or not.
int Inbox::StatusOf(const InboxItem& item) const {
    if (_settings->GetInt(item.Id() + kDeleted) == 1) return Event::DELETED;
    // A stored read mark counts only for an item that brings nothing: one with a package stays new
    // until it is redeemed.
    const bool isRead = item.LootPackage().empty() && _settings->GetInt(item.Id() + kRead) == 1;
    return std::max(item.status, int(isRead ? Event::READ : Event::NO_STATUS));
}

void Inbox::MarkAsSeen(const InboxItem& item) { _settings->SetInt(item.Id() + kSeen, 1); }

// The item is taken by value because the coroutine may outlive the caller's list while it waits.
Task<> Inbox::MarkAsRead(InboxItem item) {
    _settings->SetInt(item.Id() + kRead, 1);
    const bool isWelcome = std::ranges::count(kWelcomes, item.Id(), &Welcome::uid);
    // Nothing is sent when the status is already read or beyond, nor for a welcome letter, which
    // the server doesn't have.
    if (item.status < Event::READ && !isWelcome)
        co_await _deals->Follow(SetStatus(*_news, item, Event::READ));
}
Task<> Inbox::Delete(InboxItem item) {
    _settings->SetInt(item.Id() + kDeleted, 1);
    co_await _deals->Follow(SetStatus(*_news, item, Event::DELETED));
}

// --- What comes with them

Task<> Inbox::Claim(InboxItem item, std::function<void()> granted) {
    const auto* loot = _harvest->FindLootPackage(item.LootPackage());
    // With no room the claim ends here: the notice shows, and the item keeps its status and can be
    // claimed later. A package that isn't found skips this check.
    if (loot && LimitNotification::ShouldShow(Scope(), *loot)) co_return Fire(kLimitNotification.With(*loot));
    if (item.rich.isSeasonReward) co_return co_await ClaimSeasonReward(item, granted);
    for (const Welcome& welcome : kWelcomes)
        if (item.Id() == welcome.uid) co_return co_await ClaimWelcome(welcome, granted);
    // The rewards are left for later because the signal below shows them together with the medal,
    // which only a letter can bring.
    const auto reply = co_await _deals->Make([&] { return SetStatus(*_news, item, Event::REDEEMED); },
                                             granted, RewardsShown::Later, Proof::Gain);
    if (!reply.Success()) co_return;
    const std::string medal =
        item.message ? item.message->additional_contents().achievement_reward().achievement_status_uid() : "";
    Fire(RewardsCollectedSignal{
        .Rewards = reply->rewards(),
        .Mode = RewardsCollectedSignal::ScreenSpace,
        .Achievement = _inventory->Held().Find<Inventory::AchievementStatusProto>(medal)});
}

// What follows counts as taken only once the player has it.
Task<> Inbox::ClaimWelcome(const Welcome& welcome, std::function<void()> granted) {
    const auto reply = co_await _deals->Make([&] { return _inventoryApi->GrantTutorialLoot(welcome.grant); },
                                             granted, RewardsShown::OverScreen, Proof::Gain);
    if (reply.Success()) co_await _inventoryApi->AddPlayerCompletedTutorialStep(welcome.step);
}
// The item belongs to Claim's frame, which awaits this; a caller that didn't wait could leave the
// reference dangling.
Task<> Inbox::ClaimSeasonReward(const InboxItem& item, std::function<void()> granted) {
    const auto reply =
        co_await _deals->Make([&] { return _inventoryApi->GrantTutorialLootById(item.rich.teamLootPack); },
                              granted, RewardsShown::OverScreen, Proof::Gain);
    if (!reply.Success()) co_return;
    // This call isn't awaited. Either the step or the status below is enough for Items to count
    // the post as redeemed.
    _inventoryApi->AddPlayerCompletedTutorialStep(item.rich.tutorialKey);
    co_await _deals->Follow(SetStatus(*_news, item, Event::REDEEMED));
}

}  // namespace Orvex
