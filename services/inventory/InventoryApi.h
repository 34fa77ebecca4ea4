#pragma once

#include "protocol/Forward.h"
#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "services/inventory/Holdings.h"

namespace Orvex {

class InventoryManager;

// What the player holds on the server, and the calls that change quests, tutorials and lost rewards there.
// Other effects show with the next refresh.
class InventoryApi : public BasePlatformApi {
public:
    const Holdings& Held() const { return _held; }
    // Everything, or what has changed since the last update.
    ResponseTo<PlatformClientAction::GET_INVENTORY> GetInventory(bool fullRefresh);
    void UpdateInventory(const Corvane::Platform::Inventory::InventoryDeltaProto& delta);

    // --- Quests. One that is accepted is held at once, without its objectives.
    CachedCall<Method::GET_ALL_QUESTS> QuestList;
    ResponseTo<Method::GET_ALL_QUESTS> GetAllQuests();
    ResponseTo<Method::ACCEPT_NPC_QUEST> AcceptNpcQuest(const std::string& npcId, const std::string& questId);
    ResponseTo<Method::ACCEPT_NPC_QUEST> AcceptNpcFriendQuest(const std::string& npcId,
                                                              const std::string& friendshipQuestId);
    ResponseTo<Method::ACCEPT_QUEST> AcceptTutorialQuest(const std::string& questId);
    ResponseTo<Method::DROP_QUEST> DeleteQuest(const std::string& npcId, const std::string& questId);
    ResponseTo<Method::COMPLETE_QUEST> CompleteQuest(const std::string& npcId, const std::string& questId);
    ResponseTo<Method::MEET_NEW_NPC> MeetNewNpc(const std::string& npcId);
    ResponseTo<Method::GET_DAILY_QUEST> GetDailyQuest(bool forceReroll = false);
    // -1 takes the loot package in place of a quest; without an index the server chooses.
    ResponseTo<Method::ACCEPT_DAILY_QUEST> AcceptDailyQuest(std::optional<int32_t> questIndex = {});
    ResponseTo<Method::COLLECT_DAILY_RECAP_REWARD> CollectDailyMedalReward(uint64_t recapTime);

    // --- Tutorials. A step counts as completed from now on. The task ends when the server has it, which
    // hears of it only once it has given the quests that come with it: who quits before gets another chance.
    Task<> AddPlayerCompletedTutorialStep(std::string stepId, std::vector<std::string> questIds = {});
    ResponseTo<Method::GRANT_TUTORIAL_LOOT> GrantTutorialLoot(const std::string& lootPackageName);
    ResponseTo<Method::GRANT_TUTORIAL_LOOT> GrantTutorialLootById(const std::string& lootPackId);

    // --- Belongings
    ResponseTo<Method::COLLECT_FORFEITING_REWARDS> CollectForfeitingRewards(bool salvage);
    ResponseTo<Method::UNLOCK_CARD> ResearchCard(const std::string& cardId);
    ResponseTo<Method::CUSTOMIZE_BANNER> SetBanner(const Badge::BannerProto& banner);
    ResponseTo<Method::DISCARD_PLAYER_ITEM> DiscardTradeboxItem(const std::string& tradeboxUid);

private:
    template <auto Id, class Fill>
    ResponseTo<Id> Accept(const std::string& questId, const std::string& npcId, Fill fill,
                          const ProcessActionParams& params = {});

    Inject<InventoryManager> _inventoryManager;
    Holdings _held;
    int64_t _lastInventoryUpdateMs = 0;
};

}  // namespace Orvex
