/*
 * Sends the player's inventory, quest and tutorial calls and owns the local copy of what the
 * player holds. GetInventory only asks; whoever receives the delta must pass it to
 * UpdateInventory, which also moves the time from which the next partial request counts. A few
 * calls change the copy themselves once the server agrees, namely accepted quests and collected
 * lost rewards. Completed tutorial steps are first noted in the InventoryManager and then reported
 * until the server has them.
 */
#include "services/inventory/InventoryApi.h"

#include "engine/text/Format.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/player/PlayerDebugRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/BadgeRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

static const ProcessActionParams kOnce{.RetryDelayMs = RpcManager::NoRetry};

ResponseTo<PlatformClientAction::GET_INVENTORY> InventoryApi::GetInventory(bool fullRefresh) {
    // Time 0 asks for everything, and so does a partial request before the first update, as the
    // stored time starts at 0.
    return Call<PlatformClientAction::GET_INVENTORY>(
        [&](auto& request) { request.set_timestamp_millis(fullRefresh ? 0 : _lastInventoryUpdateMs); });
}

void InventoryApi::UpdateInventory(const Corvane::Platform::Inventory::InventoryDeltaProto& delta) {
    _held.Apply(delta);
    // Stored only after the delta has been applied, so the next partial request starts where this
    // one ended. The time is the server's own, which keeps the device's clock out of it.
    _lastInventoryUpdateMs = delta.new_timestamp();
}

// Sends the call and, once it succeeds, puts a bare quest with only its ids among the holdings. A
// quest that is already held is left alone, since Put would replace its full record with the bare
// one. The ids are copied into the continuation because the reply comes after the caller's strings
// may be gone.
template <auto Id, class Fill>
ResponseTo<Id> InventoryApi::Accept(const std::string& questId, const std::string& npcId, Fill fill,
                                    const ProcessActionParams& params) {
    return Call<Id>(fill, params).Then(*this, [=](InventoryApi& self, const auto& reply) {
        if (!reply.Success() || self._held.Find<Inventory::QuestStatusProto>(questId + npcId)) return;
        Inventory::OrvexInventoryItemProto item;
        item.mutable_quest()->set_id(questId);
        if (!npcId.empty()) item.mutable_quest()->set_npc_id(npcId);
        self._held.Put(std::move(item));
    });
}

ResponseTo<Method::GET_ALL_QUESTS> InventoryApi::GetAllQuests() {
    // Listeners hear of the list only when the reply succeeded; after a failure no signal is
    // fired.
    return QuestList.Get(*this).Then(*this, [](InventoryApi& self, const auto& reply) {
        if (reply.Success()) self.Fire(QuestListUpdatedSignal{});
    });
}

ResponseTo<Method::ACCEPT_NPC_QUEST> InventoryApi::AcceptNpcQuest(const std::string& npcId,
                                                                  const std::string& questId) {
    return Accept<Method::ACCEPT_NPC_QUEST>(questId, npcId, [&](auto& request) {
        request.set_npc_id(npcId);
        request.set_quest_id(questId);
    });
}

ResponseTo<Method::ACCEPT_NPC_QUEST> InventoryApi::AcceptNpcFriendQuest(
    const std::string& npcId, const std::string& friendshipQuestId) {
    // The same call as for an ordinary quest, but the id travels in a field of its own. In the
    // holdings both kinds are filed alike, under the quest's id followed by the NPC's.
    return Accept<Method::ACCEPT_NPC_QUEST>(friendshipQuestId, npcId, [&](auto& request) {
        request.set_npc_id(npcId);
        request.set_friendship_quest_id(friendshipQuestId);
    });
}

ResponseTo<Method::ACCEPT_QUEST> InventoryApi::AcceptTutorialQuest(const std::string& questId) {
    const auto fill = [&](auto& request) {
        request.set_type("TUTORIAL");
        // No NPC is involved, so the quest is held under its own id alone.
        request.set_quest_id(questId);
    };
    // Who is taught the same once more may have it, or be done with it.
    return Accept<Method::ACCEPT_QUEST>(questId, "", fill, {.IgnoreErrorMessage = kAnyRefusal});
}

ResponseTo<Method::DROP_QUEST> InventoryApi::DeleteQuest(const std::string& npcId,
                                                         const std::string& questId) {
    return Call<Method::DROP_QUEST>([&](auto& request) {
        request.set_npc_id(npcId);
        request.set_quest_id(questId);
    });
}

ResponseTo<Method::COMPLETE_QUEST> InventoryApi::CompleteQuest(const std::string& npcId,
                                                               const std::string& questId) {
    return Call<Method::COMPLETE_QUEST>([&](auto& request) {
        request.set_npc_id(npcId);
        request.set_quest_id(questId);
    });
}

ResponseTo<Method::MEET_NEW_NPC> InventoryApi::MeetNewNpc(const std::string& npcId) {
    return Call<Method::MEET_NEW_NPC>([&](auto& request) { request.set_npc_id(npcId); });
}

ResponseTo<Method::GET_DAILY_QUEST> InventoryApi::GetDailyQuest(bool forceReroll) {
    return Call<Method::GET_DAILY_QUEST>([&](auto& request) { request.set_reroll(forceReroll); });
}

ResponseTo<Method::ACCEPT_DAILY_QUEST> InventoryApi::AcceptDailyQuest(std::optional<int32_t> questIndex) {
    const auto fill = [&](auto& request) {
        // Without an index neither field is set. An index of 2 asks for that quest, while -1 sets
        // the loot package; a negative number never reaches the quest index.
        if (!questIndex) return;
        if (*questIndex < 0)
            request.set_loot_package(*questIndex == -1);
        else
            request.set_quest_index(*questIndex);
    };
    using Reply = Quest::AcceptDailyQuestResponseProto;
    return Call<Method::ACCEPT_DAILY_QUEST>(fill, {.IgnoreErrorMessage = Expected(Reply::DUPLICATE)});
}

ResponseTo<Method::COLLECT_DAILY_RECAP_REWARD> InventoryApi::CollectDailyMedalReward(uint64_t recapTime) {
    return Call<Method::COLLECT_DAILY_RECAP_REWARD>(
        [&](auto& request) { request.set_recap_timestamp(recapTime); });
}

// Takes its arguments by value, since they are needed again after each wait. The step is noted
// locally before the first wait, so a second call for the same step finds it there and ends
// without sending anything.
Task<> InventoryApi::AddPlayerCompletedTutorialStep(std::string stepId, std::vector<std::string> questIds) {
    if (stepId.empty()) co_return;
    const bool isNew = _inventoryManager->LocallyCacheTutorialStep(stepId);
    Log(Format("<b>Tutorial Step [<color={0}>{1}</color>] {2}</b>", isNew ? "#83c5be" : "orange",
               isNew ? "Remote Add" : "Exists", stepId));
    if (!isNew) co_return;
    for (const std::string& questId : questIds) {
        const auto accept = [&] { return AcceptTutorialQuest(questId); };
        // One quest after the other, each answered before the next is sent. The step itself must
        // come last: once the server lists it, a later start would find it completed and no longer
        // ask for its quests.
        co_await UntilAnswered(*this, accept);
    }
    // Pauses grow from 1 second to 2, 4, 8, 16 and 32, then stay at 60. The loop has no other end
    // than success.
    for (double pause = 1;; pause = std::min(pause * 2, 60.0)) {
        const auto call = Call<Method::ADD_COMPLETED_TUTORIAL_STEP>(
            [&](auto& request) { request.set_completed_step(stepId); }, {.IgnoreErrorMessage = kAnyRefusal});
        const auto reply = co_await call;
        // The reply carries the completed steps, which the InventoryManager takes over from this
        // signal.
        if (reply.Success()) co_return Fire(CompletedTutorialStepsUpdatedSignal{*reply});
        co_await RealSeconds(pause);
    }
}

ResponseTo<Method::GRANT_TUTORIAL_LOOT> InventoryApi::GrantTutorialLoot(const std::string& lootPackageName) {
    return Call<Method::GRANT_TUTORIAL_LOOT>(
        [&](auto& request) { request.set_tutorial_step(lootPackageName); });
}

ResponseTo<Method::GRANT_TUTORIAL_LOOT> InventoryApi::GrantTutorialLootById(const std::string& lootPackId) {
    return Call<Method::GRANT_TUTORIAL_LOOT>(
        [&](auto& request) { request.set_tutorial_loot_id(lootPackId); });
}

ResponseTo<Method::COLLECT_FORFEITING_REWARDS> InventoryApi::CollectForfeitingRewards(bool salvage) {
    using Reply = Event::CollectForfeitingRewardsResponseProto;
    // Not sent again by itself, and a full inventory is an expected answer rather than an error to
    // show.
    return Call<Method::COLLECT_FORFEITING_REWARDS>(
               [&](auto& request) { request.set_salvage(salvage); },
               {.RetryDelayMs = RpcManager::NoRetry,
                .IgnoreErrorMessage = Expected(Reply::SUCCESS_INVENTORY_FULL)})
        .Then(*this, [](InventoryApi& self, const auto& reply) {
            if (!reply.Success()) return;
            Inventory::OrvexInventoryKeyProto rewards;
            rewards.set_forfeiting_rewards(true);
            // There is at most one such record, so the key needs no id. It is removed before the
            // signal, so that listeners who ask LostRewardsExists already get false.
            self._held.Remove(rewards);
            self.Fire(CollectForfeitingRewardUpdatedSignal{*reply});
        });
}

ResponseTo<Method::UNLOCK_CARD> InventoryApi::ResearchCard(const std::string& cardId) {
    ProcessActionParams params = kOnce;
    // A card that is unlocked already is an expected answer, so no error is shown for it.
    params.IgnoreErrorMessage = Expected(Rpc::UnlockCardResponseProto::ALREADY_UNLOCKED);
    return Call<Method::UNLOCK_CARD>([&](auto& request) { request.set_card_id(cardId); }, params);
}

ResponseTo<Method::CUSTOMIZE_BANNER> InventoryApi::SetBanner(const Badge::BannerProto& banner) {
    return Call<Method::CUSTOMIZE_BANNER>([&](auto& request) {
        request.set_banner_pattern_id(banner.active_pattern_id());
        *request.mutable_apply_badges() = banner.badges();
    });
}

ResponseTo<Method::DISCARD_PLAYER_ITEM> InventoryApi::DiscardTradeboxItem(const std::string& tradeboxUid) {
    // The box is named by an inventory key, like an entry that the server deletes. It stays among
    // the holdings until an update removes it.
    return Call<Method::DISCARD_PLAYER_ITEM>(
        [&](auto& request) { request.mutable_key()->set_trade_box_uid(tradeboxUid); });
}

}  // namespace Orvex
