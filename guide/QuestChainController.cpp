/*
 * Ties tutorial steps to main quests and decides which step may begin. MainQuestOrder is the fixed
 * table behind the lookups; RefreshMainQuests keeps a copy of the player's current main quests and
 * announces those that have gone from it. A step may start when it isn't completed and its quest
 * is open, with an exception for the very first. Completing one tells the server and then waits
 * until the inventory shows it.
 */
#include "guide/QuestChainController.h"

#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

// Positions matter: the first step of the first quest may start without a quest, and the last step
// of each quest is the one that GetQuestTutorialStep names. A step should stand under one quest
// only, as GetQuestNode stops at the first match. Quests with an empty list have no tutorial.
const std::vector<QuestNode> QuestChainController::MainQuestOrder = {
    {MainQuestIds.EXPLORER_TRAINING,
     {MainTutorialSteps::CORE_FTUE, MainTutorialSteps::SOLO_SETTLEMENT_INTRO,
      MainTutorialSteps::PLAY_DICE_MINIGAME}},
    {MainQuestIds.GET_ROLLING, {MainTutorialSteps::PLAY_3_DICE_MINIGAMES}},
    {MainQuestIds.HARVEST_DICE, {MainTutorialSteps::HARVEST_DICE}},
    {MainQuestIds.RESOURCE_GARDENS,
     {MainTutorialSteps::GPS_UNLOCK, MainTutorialSteps::AVATAR_CREATE,
      MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT, MainTutorialSteps::PERSONAL_PARK_PLACEMENT}},
    {MainQuestIds.CRAFTING_CARDS, {MainTutorialSteps::GAMEBOARD_INTRO, MainTutorialSteps::CRAFT_CARD}},
    {MainQuestIds.VICTORY_POINTS, {MainTutorialSteps::SOLO_SETTLEMENT_RELO, MainTutorialSteps::SCORE_VP}},
    {MainQuestIds.VICTORY_POINTS_2, {}},
    {MainQuestIds.UNLOCKING_CARDS, {MainTutorialSteps::UNLOCK_CARD, MainTutorialSteps::BUILD_STOREHOUSE}},
    {MainQuestIds.CONSTRUCTION, {}},
    {MainQuestIds.UNLOCKING_CARDS_2,
     {MainTutorialSteps::GRANT_BUILDING_CARDS, MainTutorialSteps::UNLOCK_BUILDING_CARDS}},
    {MainQuestIds.FORAGING, {MainTutorialSteps::COLLECT_SHRUB}},
    {MainQuestIds.RESOURCE_CENTER, {MainTutorialSteps::TOTEM, MainTutorialSteps::RESOURCE_CENTER}},
    {MainQuestIds.RESOURCE_CENTER_2, {MainTutorialSteps::TRADE_NPC}},
    {MainQuestIds.HARVEST_DICE_2, {MainTutorialSteps::FIRST_COMMUNITY_SETTLEMENT}},
    {MainQuestIds.CONTRIBUTE_GROW, {MainTutorialSteps::COMMUNITY_SETTLEMENT_GROW}},
    {MainQuestIds.SETTLEMENT_UPGRADE_CARD, {MainTutorialSteps::UNLOCK_SETTLEMENT_UPGRADE_CARD}},
    {MainQuestIds.RESOURCE_GARDENS_4, {MainTutorialSteps::EXPLORER_POINTS}},
    {MainQuestIds.WENDRA_TRADE, {MainTutorialSteps::WENDRA_TRADE}},
    {MainQuestIds.NPC_INTRO, {MainTutorialSteps::NPC_INTRO}},
    {MainQuestIds.TRADE_WITH_FRIEND, {MainTutorialSteps::TRADE_WITH_FRIEND}},
    {MainQuestIds.ACHIEVEMENTS, {MainTutorialSteps::PLAYER_PROFILE_ACHIEVEMENTS}},
    {MainQuestIds.GOLDEN_SETTLEMENTS,
     {MainTutorialSteps::GOLDEN_SETTLEMENT_INTRO, MainTutorialSteps::GOLDEN_SETTLEMENT_PLACEMENT}},
};

// Their quests begin with a tutorial.
static constexpr std::string_view kQuestStartTutorialSteps[] = {MainTutorialSteps::PLAY_3_DICE_MINIGAMES,
                                                                MainTutorialSteps::HARVEST_DICE,
                                                                MainTutorialSteps::PERSONAL_PARK_PLACEMENT,
                                                                MainTutorialSteps::CRAFT_CARD,
                                                                MainTutorialSteps::SCORE_VP,
                                                                MainTutorialSteps::UNLOCK_CARD,
                                                                MainTutorialSteps::BUILD_STOREHOUSE,
                                                                MainTutorialSteps::GRANT_BUILDING_CARDS,
                                                                MainTutorialSteps::COLLECT_SHRUB,
                                                                MainTutorialSteps::RESOURCE_CENTER,
                                                                MainTutorialSteps::NPC_INTRO,
                                                                MainTutorialSteps::EXPLORER_POINTS,
                                                                MainTutorialSteps::TOTEM,
                                                                MainTutorialSteps::WENDRA_TRADE,
                                                                MainTutorialSteps::GOLDEN_SETTLEMENT_INTRO,
                                                                MainTutorialSteps::TRADE_WITH_FRIEND};

static const QuestNode* FindNode(std::string_view questId) {
    const auto& order = QuestChainController::MainQuestOrder;
    const auto node = std::ranges::find(order, questId, &QuestNode::questId);
    // Null for an empty or unknown id. The pointer leads into the constant table, so callers may
    // keep it.
    return questId.empty() || node == order.end() ? nullptr : &*node;
}

void QuestChainController::OnCreate() {
    On<InventoryApiUpdatedSignal>(&QuestChainController::RefreshMainQuests);
    On<QuestListUpdatedSignal>(&QuestChainController::RefreshMainQuests);
    // The list is still empty here, so this first pass announces nothing as completed.
    RefreshMainQuests();
}

void QuestChainController::RefreshMainQuests() {
    std::vector<MainQuest> now;
    for (const auto& quest : _inventoryManager->MainQuests())
        now.push_back({quest.Status.id(), quest.Status.completed()});
    // Swapped before the comparison, so that IsCurrentMainQuest and whoever hears the signal see
    // the new list. From A and B to B and C, it fires for A.
    const auto before = std::exchange(_mainQuests, std::move(now));
    // What counts is that the quest has gone from the list. One that is marked completed but still
    // listed isn't announced yet.
    for (const MainQuest& quest : before)
        if (!IsCurrentMainQuest(quest.id)) Fire(QuestCompleted{quest.id});
}

// Whoever finished the earlier intro stays with the old chain.
MainQuestVersion QuestChainController::Version() const {
    return _inventoryManager->IsTutorialStepCompleted("INTRO_TUTORIAL_V2") ? MainQuestVersion::Old
                                                                           : MainQuestVersion::V3;
}

bool QuestChainController::CanTutorialStepStart(std::string_view step, bool ignoreDisabled) const {
    // In the old chain no step starts by this way; the overload with a version serves it.
    if (Version() == MainQuestVersion::Old || _inventoryManager->IsTutorialStepCompleted(step)) return false;
    if (!ignoreDisabled && _disabled.contains(step)) return false;
    // The very first step comes before the player has any main quest, so it isn't tied to one.
    if (step == MainQuestOrder.front().tutorialSteps.front()) return true;
    const QuestNode* node = GetQuestNode(step);
    // The quest must be listed and not completed. Earlier steps of the same quest aren't asked
    // for: CRAFT_CARD may start while GAMEBOARD_INTRO is still open.
    const auto quest = std::ranges::find(_mainQuests, node ? node->questId : "", &MainQuest::id);
    return quest != _mainQuests.end() && !quest->completed;
}
bool QuestChainController::CanTutorialStepStart(std::string_view step, MainQuestVersion version) const {
    if (version == MainQuestVersion::V3) return CanTutorialStepStart(step);
    // The old chain knows neither quests nor disabled steps; a step there may start until it is
    // completed.
    return Version() == MainQuestVersion::Old && !_inventoryManager->IsTutorialStepCompleted(step);
}

bool QuestChainController::IsOnServer(std::string_view step) const {
    // Reads the held player stats directly, which the requests in CompleteTutorialStep bring up to
    // date.
    const auto& steps = _inventory->Held().Get<Inventory::PlayerStatsProto>().completed_tutorial_steps();
    return std::ranges::find(steps, step) != steps.end();
}

Task<> QuestChainController::CompleteTutorialStep(std::string step, std::vector<std::string> questIds) {
    // StartTutorialStep relies on this for flows without a name.
    if (step.empty()) co_return;
    co_await _inventoryApi->AddPlayerCompletedTutorialStep(step, std::move(questIds));
    // The step is sent once; then the inventory is fetched until it shows the step, with two
    // seconds of real time between tries. Callers that wait for this can count on the step being
    // in the held stats. If it is there already, nothing is fetched.
    while (!IsOnServer(step)) {
        co_await _inventory->RequestInventoryAndPoiCollection();
        if (!IsOnServer(step)) co_await RealSeconds(2);
    }
}

Task<> QuestChainController::StartTutorialStep(const std::string& name) {
    // Beginnings are recorded as steps of their own, with _START after the name. An empty name
    // stays empty, or a bare _START would be recorded.
    return CompleteTutorialStep(name.empty() ? "" : name + "_START");
}
bool QuestChainController::HasStartedTutorialStep(const std::string& name) const {
    return _inventoryManager->IsTutorialStepCompleted(name + "_START");
}

const QuestNode* QuestChainController::GetQuestNode(std::string_view step) {
    for (const QuestNode& node : MainQuestOrder)
        if (std::ranges::find(node.tutorialSteps, step) != node.tutorialSteps.end()) return &node;
    // Steps that belong to no main quest end here, so callers must expect null.
    return nullptr;
}
bool QuestChainController::IsTutorialStepBoundToQuest(std::string_view step, std::string_view questId) {
    const QuestNode* node = GetQuestNode(step);
    // An empty quest id is never bound to anything.
    return node && !questId.empty() && node->questId == questId;
}
std::string_view QuestChainController::GetQuestTutorialStep(std::string_view questId) {
    const QuestNode* node = FindNode(questId);
    // CRAFTING_CARDS gives CRAFT_CARD, its last step; VICTORY_POINTS_2 has no steps and gives an
    // empty text, as does an unknown quest.
    return node && !node->tutorialSteps.empty() ? node->tutorialSteps.back() : "";
}
bool QuestChainController::IsCurrentMainQuest(std::string_view questId) const {
    // A quest that is completed but still listed counts as current.
    return std::ranges::find(_mainQuests, questId, &MainQuest::id) != _mainQuests.end();
}

bool QuestChainController::HasQuestStartTutorialStep(std::string_view questId) const {
    const QuestNode* node = FindNode(questId);
    // The first of these steps that the quest contains decides, and the rest aren't looked at. An
    // unknown quest matches none and gives false.
    for (const std::string_view step : kQuestStartTutorialSteps) {
        if (!node || std::ranges::find(node->tutorialSteps, step) == node->tutorialSteps.end()) continue;
        // Where bundles lie about, shrubs need no explanation.
        return step != MainTutorialSteps::COLLECT_SHRUB ||
               !_gameMaster->IsFeatureEnabled(FeatureFlags::RESOURCE_BUNDLES);
    }
    return false;
}
bool QuestChainController::CanStartQuestTutorialStep(std::string_view questId) const {
    // Must come first: it is true only for a quest in the table, which keeps the FindNode below
    // from being null. After that any step of the quest will do, not just the one that opens it:
    // for CRAFTING_CARDS, an open GAMEBOARD_INTRO is enough.
    return HasQuestStartTutorialStep(questId) &&
           std::ranges::any_of(FindNode(questId)->tutorialSteps,
                               [this](std::string_view step) { return CanTutorialStepStart(step); });
}

}  // namespace Orvex
