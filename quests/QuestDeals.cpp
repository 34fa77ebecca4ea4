/*
 * Carries out what the player does with quests and judges the outcome by the inventory rather than
 * by the server's reply. Accept, Complete and Abandon send their request through `Deals`, then
 * look whether a quest status is held under the quest id followed by the NPC id. A lost reply is
 * reported only if the inventory doesn't show the change. Start sends no deal: it notes the tap,
 * resets the bubble and tells the listeners.
 */
#include "quests/QuestDeals.h"

#include "app/screens/ScreenHistoryManager.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "quests/QuestSignals.h"
#include "quests/people/NPCSpawner.h"
#include "quests/sheet/QuestExpandUi.h"
#include "quests/sidebar/QuestBubbles.h"
#include "runtime/Epoch.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/hud/HudSignals.h"
#include "world/hud/LimitNotification.h"

namespace Orvex {

using Inventory::PersonalizedQuestRewardProto, Inventory::QuestStatusProto;
using namespace Ledgerline::Proto;

static bool IsOfMainStory(const Quest::QuestProto& quest) {
    return quest.type() == "MAIN" || quest.type() == "CHALLENGE";
}
// A quest of type MAIN with id 7 and `TAPSTART` gives `V3_QUEST_MAIN_7_TAPSTART`.
static std::string StepOf(const Quest::QuestProto& quest, const char* what) {
    return "V3_QUEST_" + quest.type() + "_" + quest.id() + "_" + what;
}

// The ids are taken by value because the coroutine still needs them after waiting, when the
// caller's strings may be gone.
Task<bool> QuestDeals::Accept(std::string npcId, std::string questId) {
    const auto* quest = FindById(_inventoryApi->QuestList->quests(), questId);
    if (!quest) co_return false;
    // Only the type `NORMAL` is held back by a full log. Even if the player makes room in the
    // sheet this returns false, so they have to accept again.
    if (quest->type() == "NORMAL" && _inventoryManager->QuestsFull()) {
        co_await Ask<QuestExpandUi>(*this, QuestExpandUi::OutOfSpace);
        co_return false;
    }
    const bool isFriendship = quest->type() == "FRIENDSHIP";
    const auto reply = co_await _deals->Make([&] {
        return isFriendship ? _inventoryApi->AcceptNpcFriendQuest(npcId, questId)
                            : _inventoryApi->AcceptNpcQuest(npcId, questId);
    });
    const bool isHeld = _inventory->Held().Find<QuestStatusProto>(questId + npcId);
    if (isHeld)
        Fire(QuestAcceptedSignal{npcId, questId});
    else
        _deals->TellIfLost(reply);
    co_return isHeld;
}

void QuestDeals::Start(const std::string& uid) {
    const auto held = _inventory->Held().All<QuestStatusProto>();
    // Held statuses are looked up by quest and NPC id elsewhere; here only the `uid` is known, so
    // they are searched one by one. Without a match nothing happens.
    const auto status = std::ranges::find(held, uid, &QuestStatusProto::uid);
    if (status == held.end()) return;
    const std::string id = (*status).id();
    const auto* quest = FindById(_inventoryApi->QuestList->quests(), id);
    if (quest && IsOfMainStory(*quest))
        _inventoryApi->AddPlayerCompletedTutorialStep(StepOf(*quest, "TAPSTART"));
    // Saved before the signal, so that a listener reading the bubble's state finds the new one.
    QuestBubbles::Save(uid, QuestSidebarBubbleState::Normal, *_settings, Utils::Epoch::Current());
    Fire(QuestStarted{id});
}

// The most personal source wins: rewards in the held status, then those kept for the quest id
// alone, then the package named by the quest. The caller doesn't own the result and shouldn't keep
// it across a wait.
const Loot::LootPackageProto* QuestDeals::LootOf(const std::string& npcId,
                                                 const Quest::QuestProto& quest) const {
    const auto& held = _inventory->Held();
    const auto* status = held.Find<QuestStatusProto>(quest.id() + npcId);
    if (status && status->has_personalized_rewards()) return &status->personalized_rewards();
    if (const auto* own = held.Find<PersonalizedQuestRewardProto>(quest.id())) return &own->rewards();
    return _harvest->FindLootPackage(quest.rewards().loot_package_id());
}

// Rewards fly to the player there. Behind the sheet of a quest is where it was opened.
bool QuestDeals::IsOverMap() const {
    // Searched from the newest screen back, skipping quest sheets: world view, sheet, sheet counts
    // as over the map. An empty history, or one of sheets alone, does not.
    const auto history = _screens->ScreenHistory();
    const auto behind = std::ranges::find_if(history.rbegin(), history.rend(),
                                             [](const auto& screen) { return screen != kQuestStatus; });
    return behind != history.rend() && *behind == kWorldView;
}

Task<bool> QuestDeals::Complete(std::string npcId, std::string questId) {
    // The guide goes to the server as an empty id, while the key keeps `npcId` as it was passed.
    const std::string key = questId + npcId, giver = npcId == "wendra" ? "" : npcId;
    const auto* status = _inventory->Held().Find<QuestStatusProto>(key);
    const auto* known = FindById(_inventoryApi->QuestList->quests(), questId);
    if (!known || !status || !status->completed()) co_return false;
    // Copied, because the quest is needed after the wait and the list may have changed by then.
    const Quest::QuestProto quest = *known;
    const auto* loot = LootOf(npcId, quest);
    // Checked before anything is sent, so a reward over the limit leaves the quest unclaimed. The
    // guide's quests skip this check.
    if (!giver.empty() && loot && LimitNotification::ShouldShow(Scope(), *loot)) {
        Fire(kLimitNotification.With(*loot));
        co_return false;
    }
    const auto nothing = [] {};
    const auto reply =
        co_await _deals->Make([&] { return _inventoryApi->CompleteQuest(giver, questId); }, nothing,
                              IsOverMap() ? RewardsShown::OverMap : RewardsShown::OverScreen, Proof::Gain);
    // The server may have done it although no answer came.
    const bool isTaken = !_inventory->Held().Find<QuestStatusProto>(key);
    // Success is noted for the main story alone, failure for any type, but only if a result
    // arrived: silence doesn't count as a failure.
    if (isTaken ? IsOfMainStory(quest) : reply.Result() != nullptr)
        _inventoryApi->AddPlayerCompletedTutorialStep(
            StepOf(quest, isTaken ? "REWARD_SUCCESS" : "REWARD_FAIL"));
    if (!isTaken) _deals->TellIfLost(reply);
    if (!isTaken) co_return false;
    if (_telemetry) {
        _telemetry->RecordLevel<CollectedQuestRewardTelemetryProto>();
        _telemetry->RecordFirst<CompletedFirstQuestTelemetryProto>();
    }
    _people->RecordQuest(giver.empty() ? "wendra" : giver, questId);
    // The points are named in the reply alone, so a reward that was taken without an answer adds
    // none here.
    if (reply.Success()) AwardVictoryPoints(reply->rewards().vp() + int(reply->rewards().bonus_vp()));
    Fire(QuestCompletedSignal{npcId, questId});
    co_return true;
}

// The rankings know at once.
void QuestDeals::AwardVictoryPoints(int points) {
    const std::string& season = _inventory->Held().Get<Inventory::PlayerStatsProto>().season_id();
    // Without a season there is no ranking to add to.
    if (points < 1 || season.empty()) return;
    _playerApi->GetFactionScores(LeaderboardRankingType::Global, "", season)
        .AddFactionScore(_playerApi->PlayerFaction(), points);
}

Task<bool> QuestDeals::Abandon(std::string npcId, std::string questId) {
    const auto reply = co_await _deals->Make([&] { return _inventoryApi->DeleteQuest(npcId, questId); });
    // No status left means success, even when the answer was lost.
    const bool isGone = !_inventory->Held().Find<QuestStatusProto>(questId + npcId);
    if (!isGone) _deals->TellIfLost(reply);
    co_return isGone;
}

}  // namespace Orvex
