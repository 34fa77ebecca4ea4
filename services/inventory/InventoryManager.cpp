/*
 * Answers questions about the player's holdings: room left, cards, quests, progress and single
 * possessions. Most answers are worked out anew from the held records at each call, joined with
 * card and quest definitions and the game master's limits, so they follow each update by
 * themselves. State of its own is kept only where the holdings do not suffice: tutorial steps the
 * server may not know yet, the last solo settlement, a drawn look and the balances before a game.
 * The update signals refresh the first two.
 */
#include "services/inventory/InventoryManager.h"

#include <random>

#include "engine/core/Log.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Currency.h"
#include "services/inventory/NewLook.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

using namespace Inventory;

// The look starts out empty but never null, so Avatar can write into it without a test.
InventoryManager::InventoryManager() : _firstLook(std::make_unique<AvatarProto>()) {}
InventoryManager::~InventoryManager() = default;

void InventoryManager::OnCreate() {
    On<PlayerStatsUpdatedSignal>(&InventoryManager::OnInventoryUpdated);  // before all others hear of it
    On(&InventoryManager::OnTutorialStepsUpdated);
}

void InventoryManager::OnInventoryUpdated() {
    const Holdings& held = _inventory->Held();
    TakeTutorialSteps(held.Get<PlayerStatsProto>().completed_tutorial_steps());
    // Copied, because held records last only until the next refresh. An update without a solo
    // settlement leaves the earlier copy in place, so it can outlive its record.
    if (const auto& solo = held.Get<Rpc::SoloSettlementProto>(); !solo.id().empty())
        _soloSettlement = std::make_shared<Rpc::SoloSettlementProto>(solo);
}

void InventoryManager::OnTutorialStepsUpdated(const CompletedTutorialStepsUpdatedSignal& signal) {
    TakeTutorialSteps(signal.Response.completed_steps());
}

// The server's list replaces the old set, then the steps noted on this device are added again.
// With A from the server and B noted here, both count as completed. Without the second line an
// update that arrives before B is reported would undo it, and LocallyCacheTutorialStep would take
// it for new.
void InventoryManager::TakeTutorialSteps(const auto& steps) {
    _completedTutorialSteps = {steps.begin(), steps.end()};
    _completedTutorialSteps.insert(_newTutorialSteps.begin(), _newTutorialSteps.end());
}

// Refers into the held stats, so do not keep it across an update. Before there are any stats, the
// limits are those of an empty record.
const LimitsProto& InventoryManager::Limits() const {
    return _inventory->Held().Get<PlayerStatsProto>().limits();
}

// --- Room

bool InventoryManager::ResourceCardsFull() const {
    // Reaching the limit is enough to be full, and holding more than it counts as full too.
    return TotalResourceCards(_inventory->Balances()) >= Limits().resource_limit();
}
bool InventoryManager::DevCardsFull() const { return RemainingDevCardSpace() <= 0; }
bool InventoryManager::MiniGameCardsFull() const { return MinigameCount() >= Limits().minigame_card_limit(); }
bool InventoryManager::QuestsFull() const { return QuestCountNormal() >= Limits().quest_limit(); }
bool InventoryManager::RoadPiecesFull() const {
    return _inventory->Balances().road() >= Limits().max_roads();
}
bool InventoryManager::TradeBoxesFull() const {
    // The cast keeps the comparison signed, like the limit.
    return int(_inventory->Held().All<TradeBoxProto>().size()) >= Limits().tradebox_limit();
}
// Compares the limit itself with the highest it may become, not with what is held: at a limit of
// 50 and a cap of 50 this is true even with empty hands. The four below work alike.
bool InventoryManager::ResourceCapacityCapped() const {
    return Limits().resource_limit() >= _gameMaster->CapLimitResources();
}
bool InventoryManager::DevCardCapacityCapped() const {
    return Limits().dev_card_limit() >= _gameMaster->CapLimitCards();
}
bool InventoryManager::MiniGameCapacityCapped() const {
    return Limits().minigame_card_limit() >= _gameMaster->CapLimitMinigames();
}
bool InventoryManager::QuestCapacityCapped() const {
    return Limits().quest_limit() >= _gameMaster->CapLimitQuest();
}
bool InventoryManager::TradeBoxCapacityCapped() const {
    return Limits().tradebox_limit() >= _gameMaster->CapTradeboxes();
}
// Can be negative: 12 cards that count at a limit of 10 leave -2, which DevCardsFull takes as
// full.
int InventoryManager::RemainingDevCardSpace() const {
    return Limits().dev_card_limit() - DevCardAffectsLimitCount();
}

// --- Cards

template <class Test>
int InventoryManager::CountCards(Test test) const {
    // Held cards know only their id; type and minigame come from the card's definition. A card
    // without a known definition is not counted, whatever the test, though AllCardsCount includes
    // it.
    return int(std::ranges::count_if(_inventory->Held().All<CardItemProto>(), [&](const CardItemProto& held) {
        const Card::CardProto* card = _cardApi->GetCardProtoById(held.id());
        return card && test(*card);
    }));
}

int InventoryManager::DevCardAffectsLimitCount() const {
    const auto others = _gameMaster->NonInventoryCardTypes();
    return CountCards([&](const auto& card) { return Card::CountsAgainstLimit(card.type(), others); });
}
int InventoryManager::MinigameCount() const {
    return CountCards([](const auto& card) { return card.type() == Card::MINIGAME_CARD; });
}
int InventoryManager::AllCardsCount() const { return int(_inventory->Held().All<CardItemProto>().size()); }
bool InventoryManager::HasMinigameCard() const {
    // Looks at the minigame a card belongs to, not at its type as MinigameCount does, so the two
    // need not agree.
    return CountCards([](const auto& card) { return card.minigame_type() != 0; }) > 0;
}

// The pointers lead into the holdings and must not be kept across an update. The card that changed
// last comes last.
std::vector<const CardItemProto*> InventoryManager::TreasureMapDevCards() const {
    std::vector<const CardItemProto*> cards;
    for (const CardItemProto& card : _inventory->Held().All<CardItemProto>())
        if (card.id() == Known::Cards.TreasureMap) cards.push_back(&card);
    return cards;
}

bool InventoryManager::IsCardResearched(std::string_view cardId) const {
    const auto* entry = _inventory->Held().Find<CatalogCardProto>(cardId);
    return entry && entry->unlocked();
}

// Compares the card's id, not the uid of a single copy, so any copy will do. A personal settlement
// is never reported as held here.
bool InventoryManager::HasCardInInventory(const Card::CardProto& card) const {
    return card.type() != Card::PERSONAL_SETTLEMENT &&
           std::ranges::count(_inventory->Held().All<CardItemProto>(), card.id(), &CardItemProto::id);
}

// --- Quests

std::vector<InventoryManager::HeldQuest> InventoryManager::QuestsOfType(
    std::initializer_list<std::string_view> types) const {
    // Joins each held quest with its definition from the quest list, as the type stands only
    // there. Quests missing from the list drop out, so the result is empty until the list has been
    // loaded.
    std::vector<HeldQuest> quests;
    for (const QuestStatusProto& status : _inventory->Held().All<QuestStatusProto>())
        if (const auto* quest = FindById(_inventoryApi->QuestList->quests(), status.id());
            quest && std::ranges::count(types, quest->type()))
            quests.push_back({status, *quest});
    return quests;
}

std::vector<InventoryManager::HeldQuest> InventoryManager::MainQuests() const {
    return QuestsOfType({"MAIN", "CHALLENGE"});
}
int InventoryManager::QuestCountNormal() const {
    // While the list is empty no type is known, so every held quest counts. With five held, two of
    // them normal, this gives 5 before the list is there and 2 afterwards; until then QuestsFull
    // may say yes too early.
    const bool known = _inventoryApi->QuestList->quests_size();
    return int(known ? QuestsOfType({"NORMAL"}).size() : _inventory->Held().All<QuestStatusProto>().size());
}
int InventoryManager::QuestCountStory() const {
    return int(QuestsOfType({"LEVEL_GATED", "TUTORIAL"}).size());
}
int InventoryManager::QuestCountFriends() const { return int(QuestsOfType({"FRIENDSHIP"}).size()); }
int InventoryManager::QuestCountDaily() const { return int(QuestsOfType({"DAILY"}).size()); }
int InventoryManager::QuestCountMain() const { return int(QuestsOfType({"MAIN"}).size()); }

// A quest is on offer when the friendship has reached the highest level now achievable and its
// points are full. At level 3 of 3 with 100 of 100 points, the quest entered for level 3 is
// sought; at 99 points there is none.
bool InventoryManager::FriendQuestAvailable(const Npc::NpcProto& npc) const {
    const auto* friendship = _inventory->Held().Find<NpcFriendshipProto>(npc.id());
    if (!friendship || friendship->level() != friendship->max_level_achievable() ||
        friendship->current_xp() != friendship->next_level_xp())
        return false;
    const int level = std::max(friendship->level(), 0);
    const auto& quests = npc.inventory().friendship_quest_ids();
    // Entries map a quest's id to its level, so the search goes by value and the key is the quest.
    // A level below 0 is looked up as 0.
    const auto quest = std::ranges::find(quests, level, [](const auto& entry) { return entry.value(); });
    if (quest == quests.end()) {
        Log::Warning("Friend Quest does not exist for NPC: " + npc.id() +
                     ", at friend level: " + std::to_string(level));
        return false;
    }
    // The last one is offered until it has been done.
    return friendship->level() != _gameMaster->NpcProperties().max_friendship_level() ||
           !_inventory->Held().Find<CompletedQuestProto>(quest->key());
}

// --- Progress

bool InventoryManager::IsTutorialStepCompleted(std::string_view stepId) const {
    return _completedTutorialSteps.contains(stepId);
}
// True only for a step not yet known, which tells the caller to report it. It goes into both sets:
// the first answers questions now, the second brings it back when the server's list replaces the
// first.
bool InventoryManager::LocallyCacheTutorialStep(const std::string& stepId) {
    if (stepId.empty() || !_completedTutorialSteps.insert(stepId).second) return false;
    _newTutorialSteps.insert(stepId);
    return true;
}

bool InventoryManager::IsClientFeatureAvailable(std::string_view flag) const {
    return IsTutorialStepCompleted("INTRO_TUTORIAL_V2") ||
           _inventory->Held().Find<ClientUiUnlockInventoryProto>(flag);
}
// Needs all three: a totem chosen by the player, the feature enabled by the game master, and the
// flag opened for this player.
bool InventoryManager::CanShowTotem() const {
    return !_inventory->Held().Get<PersonalTotemProto>().totem_id().empty() &&
           _gameMaster->IsFeatureEnabled(FeatureFlags::TOTEMS_FEATURE) &&
           IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_TOTEMS);
}
bool InventoryManager::CanShowExplorerPoints() const {
    return _gameMaster->IsFeatureEnabled(FeatureFlags::EXPLORER_POINTS);
}

bool InventoryManager::IsBoostActive(Modifier::ModifierType boostType) const {
    // The type is looked up by its number as text, so type 3 is found under "3", just as enum ids
    // are written when records are stored.
    const auto* boost = _inventory->Held().Find<PlayerBoostProto>(boostType);
    return boost && IsRunning(boost->start_time(), _gameMaster->GetBoostLifetime(boostType),
                              Utils::Epoch::CurrentLong());
}

static bool HoldsResources(const ForfeitingRewardsProto& lost) {
    const auto& c = lost.currencies();
    // One resource above zero is enough.
    return std::max({c.grain(), c.lumber(), c.wool(), c.brick(), c.ore()}) > 0;
}
bool InventoryManager::LostRewardsExists() const {
    const auto& lost = _inventory->Held().Get<ForfeitingRewardsProto>();
    return lost.dev_cards_size() || HoldsResources(lost);
}
bool InventoryManager::HasRoomForLostRewards() const {
    const auto& lost = _inventory->Held().Get<ForfeitingRewardsProto>();
    // Room for either part will do: with no space for the lost cards but some for lost wool, this
    // is true. Each part counts only if something of it was lost.
    return (lost.dev_cards_size() && !DevCardsFull()) || (HoldsResources(lost) && !ResourceCardsFull());
}

// --- Possessions of which there is one

const AvatarProto& InventoryManager::Avatar() const {
    // Find and not Get, which would return an empty look that cannot be told from a chosen one.
    if (const auto* avatar = _inventory->Held().Find<AvatarProto>()) return *avatar;
    // Drawn from the player's number: they look the same after each start.
    const std::string& id = Scope().Get<PlayerApi>().Player().player_id();
    std::seed_seq seed(id.begin(), id.end());
    std::mt19937 lots(seed);
    // The generator is seeded afresh at each call, so the same id gives the same draws and the
    // reference keeps showing the same look. Changing the seed, or the order in which NewLook
    // draws, would change how players without a look of their own appear.
    return *_firstLook = NewLook([&] { return std::generate_canonical<float, 24>(lots); });
}

bool InventoryManager::HasPersonalSettlement() const {
    return !_inventory->Held().Get<Rpc::PersonalSettlementProto>().id().empty();
}
// Comes from the kept copy, not the holdings; without one it is an empty record, so ask
// HasSoloSettlement to tell them apart.
const Rpc::SoloSettlementProto& InventoryManager::SoloSettlement() const {
    return _soloSettlement ? *_soloSettlement : Rpc::SoloSettlementProto::default_instance();
}
bool InventoryManager::HasSoloSettlement() const { return bool(_soloSettlement); }

// Takes the balances as they stand, so it has to be called before the game changes them. A second
// call overwrites the first.
void InventoryManager::PrepPregameCurrency() { _preGameCurrency = _inventory->Balances(); }

}  // namespace Orvex
