#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UrlImageLoader.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Event.pb.h"
#include "world/hud/Letters.h"
#include "world/hud/RichPost.h"

namespace Engine {
class Device;
}

namespace Orvex {

class Deals;
class HarvestApi;
class InventoryApi;
class InventoryManager;
class NewsApi;
class PlayerApi;
class PlayerInventoryUpdate;

// A letter or a post, of which the other is empty.
struct InboxItem {
    std::optional<Inventory::PrivateMessageProto> message;
    std::optional<Event::PostProto> post;
    RichPost rich = {};  // what the post's text says, if it is marked up

    const std::string& Id() const { return post ? post->id() : message->uid(); }
    int64_t Timestamp() const { return post ? post->timestamp() : message->publish_time(); }
    const std::string& LootPackage() const {
        return rich.isSeasonReward ? rich.teamLootPack
               : post              ? post->loot_package_id()
                                   : message->loot_package_id();
    }
};

class InboxRow : public Button {
public:
    void Show(const std::string& subject, const std::string& date, bool isNew);
};

// The player's letters and the news. One of them is open, with what came with it, and leads to the next.
class InboxUiController : public Screen {
public:
    void OnCreate() override;
    void OnBackKey() override;

private:
    Task<> Load();
    void Gather();
    void Open(size_t index);
    void Step(int by);
    void ShowRewards(const InboxItem& item);
    Letter Read(const InboxItem& item) const;
    int StatusOf(const InboxItem& item) const;
    bool IsRedeemed(const InboxItem& item) const { return StatusOf(item) >= Event::REDEEMED; }
    Task<> MarkAsRead();
    Task<> Claim();
    Task<> ClaimSeasonReward(InboxItem item);
    void FollowLink();
    Task<> Delete();

    Slot<ListSection> _list{this, "list"};
    Slot<Label> _empty{this, "empty"}, _title{this, "title"}, _date{this, "date"}, _sender{this, "sender"},
        _text{this, "text"}, _notice{this, "notice"};
    Slot<Element> _letter{this, "letter"};
    Slot<Row> _rewards{this, "rewards"};
    Slot<UI::UrlImageLoader> _picture{this, "picture"};
    Slot<Picture> _seal{this, "seal"};
    Slot<Button> _closeButton{this, "closeButton"}, _backButton{this, "backButton"},
        _prevButton{this, "prevButton"}, _nextButton{this, "nextButton"}, _claimButton{this, "claimButton"},
        _deleteButton{this, "deleteButton"}, _linkButton{this, "linkButton"};
    Inject<Deals> _deals;
    Inject<Engine::Device> _device;
    Inject<HarvestApi> _harvest;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<NewsApi> _news;
    Inject<PlayerApi> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    std::vector<InboxItem> _items;  // the newest first
    size_t _current = 0;
};

}  // namespace Orvex
