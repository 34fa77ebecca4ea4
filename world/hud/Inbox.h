#pragma once

#include <set>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Event.pb.h"
#include "world/hud/Letters.h"
#include "world/hud/RichPost.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryApi;
class InventoryManager;
class NewsApi;
class PlayerApi;
class PlayerInventoryUpdate;
class QuestChainController;

// A letter or a post, of which the other is empty.
struct InboxItem {
    std::optional<Inventory::PrivateMessageProto> message;
    std::optional<Event::PostProto> post;
    RichPost rich = {};             // what the post's text says, if it is marked up
    int status = Event::NO_STATUS;  // what the player has done with it, an Event::MessageReadStatus

    const std::string& Id() const { return post ? post->id() : message->uid(); }
    int64_t Timestamp() const { return post ? post->timestamp() : message->publish_time(); }
    const std::string& LootPackage() const;
    // Until it was read or, if it brought something, until that is taken.
    bool IsNew() const { return status < (LootPackage().empty() ? Event::READ : Event::REDEEMED); }
};

// What the player is written: letters, the news, and what returning players have missed.
class Inbox : public Service {
public:
    void OnCreate() override;

    // The newest first. Letters about a new level are answered where that is celebrated, so that most don't
    // want them here. Deleted ones are left out but for these ids.
    std::vector<InboxItem> Items(bool withLevels = false, const std::set<std::string>& deleted = {}) const;
    Letter Read(const InboxItem& item, bool isFormal = false) const;

    // False when the news didn't come: those that came last stay.
    Task<bool> Fetch();
    // This device remembers what the player has done with it, whatever becomes of the calls.
    void MarkAsSeen(const InboxItem& item);
    Task<> MarkAsRead(InboxItem item);
    Task<> Delete(InboxItem item);
    // Unless there is no room for it. `granted`: the server agrees, and the rewards are about to come.
    Task<> Claim(InboxItem item, std::function<void()> granted);

private:
    struct Welcome;
    static const Welcome kWelcomes[];
    bool IsMissing(const Welcome& welcome) const;
    int StatusOf(const InboxItem& item) const;
    Task<> ClaimWelcome(const Welcome& welcome, std::function<void()> granted);
    Task<> ClaimSeasonReward(const InboxItem& item, std::function<void()> granted);

    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<NewsApi> _news;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _chain;
    Inject<Engine::StoredSettings> _settings;
    int64_t _since = 0;
};

}  // namespace Orvex
