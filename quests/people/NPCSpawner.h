#pragma once

#include "engine/core/Scoped.h"
#include "engine/text/EnumNames.h"

namespace Engine {
class StoredSettings;
}
namespace Orvex::Inventory {
class NpcFriendshipProto;
class QuestStatusProto;
}  // namespace Orvex::Inventory
namespace Orvex::Npc {
class NpcProto;
class NpcTradeProto;
class StoreItemProto;
}  // namespace Orvex::Npc
namespace Orvex::PlatformAPI {
class LocalizationManager;
}
namespace Orvex::Quest {
class QuestProto;
}
namespace Orvex::Resource {
enum ResourceType : int;
}

namespace Orvex {

class CurrencyApi;
class InventoryApi;
class InventoryManager;
class PlayerInventoryUpdate;
class PurchaseApi;

NAMED_ENUM(NpcQuestState, int, NoQuests, QuestAvailable, QuestAccepted, QuestReturn, QuestCooldown,
           FriendshipAvailable, FriendshipAccepted, FriendshipReturn, FriendshipCooldown,
           QuestAcceptedElsewhere, FriendshipQuestAcceptedElsewhere)

// How things stand with a quest; its records last until the next refresh.
struct NpcQuest {
    NpcQuestState state = NpcQuestState::NoQuests;
    const Quest::QuestProto* quest = nullptr;
    const Inventory::QuestStatusProto* status = nullptr;

    bool IsAvailable() const;
    bool IsAccepted() const;
    bool IsDone() const;  // and its reward waits
};

// Everybody who lives on the map: what they offer, and what the player has had to do with them.
class NPCSpawner : public Service {
public:
    // Null for who isn't known, such as the guide. Keep the id, not the record.
    const Npc::NpcProto* Find(std::string_view id) const;
    // Cards of the five resources; what else a newer server may offer is left out.
    std::vector<const Npc::NpcTradeProto*> TradesOf(const Npc::NpcProto& npc) const;
    std::vector<const Npc::StoreItemProto*> OffersOf(const Npc::NpcProto& npc) const;
    const Inventory::NpcFriendshipProto* FriendshipWith(std::string_view id) const;
    int FriendshipLevel(std::string_view id) const;

    // As the player reads it.
    struct Words {
        std::string name, title, description;
        std::vector<Resource::ResourceType> favoriteResources;
    };
    Words Describe(const Npc::NpcProto& npc) const;

    // The quest that they talk about now.
    NpcQuest RequestQuest(const Npc::NpcProto& npc, bool ignoreFriendshipOffering = false) const;
    // A certain quest of somebody's; without a name, of the guide's.
    NpcQuest DetailsForQuest(std::string_view npcId, const Quest::QuestProto& quest) const;

    // What this device remembers of them.
    int TradesYes(const std::string& id) const;
    int TradesNo(const std::string& id) const;
    int QuestsComplete(const std::string& id) const;
    int64_t Discovered(const std::string& id) const;  // 0: never
    int64_t LastSeen(const std::string& id) const;
    bool HasMet(const std::string& id) const;
    void RecordTrade(const std::string& id, bool successful);
    void RecordQuest(const std::string& id, const std::string& questId);
    void RecordVisit(const std::string& id);

private:
    const Quest::QuestProto* FriendshipQuest(const Npc::NpcProto& npc) const;
    bool EligibleForQuest(std::string_view npcId, const std::string& questId) const;

    Inject<CurrencyApi> _currencies;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PurchaseApi> _purchases;
    Inject<Engine::StoredSettings> _settings;
};

}  // namespace Orvex
