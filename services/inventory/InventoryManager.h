#pragma once

#include <optional>
#include <set>

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "protocol/inventory/Resource.pb.h"
#include "services/inventory/IInventoryManager.h"

namespace Orvex {

class CardApi;
class GameMasterTemplateUpdate;
class InventoryApi;
class PlayerInventoryUpdate;

// Answers what the game asks about the player's belongings: room, counts, progress. The records themselves
// are in PlayerInventoryUpdate::Held().
class InventoryManager : public Service, public IInventoryManager {
public:
    InventoryManager();
    ~InventoryManager() override;
    void OnCreate() override;

    // --- Room. A count that equals its capacity is full; capped is a capacity that cannot be bought larger.
    bool ResourceCardsFull() const;
    bool DevCardsFull() const;
    bool MiniGameCardsFull() const;
    bool QuestsFull() const;
    bool RoadPiecesFull() const;
    bool TradeBoxesFull() const;
    bool ResourceCapacityCapped() const;
    bool DevCardCapacityCapped() const;
    bool MiniGameCapacityCapped() const;
    bool QuestCapacityCapped() const;
    bool TradeBoxCapacityCapped() const;
    int RemainingDevCardSpace() const;  // below 0 with more than fit

    // --- Cards
    int DevCardAffectsLimitCount() const;
    int MinigameCount() const;
    int AllCardsCount() const;
    bool HasMinigameCard() const;
    std::vector<const Inventory::CardItemProto*> TreasureMapDevCards() const;
    bool IsCardResearched(std::string_view cardId) const;
    bool HasCardInInventory(const Card::CardProto& card) const;

    // --- Quests, by the types of their definitions. Before those are there, every quest is a normal one.
    struct HeldQuest {
        const Inventory::QuestStatusProto& Status;
        const Quest::QuestProto& Definition;
    };
    std::vector<HeldQuest> MainQuests() const;  // and challenges
    int QuestCountNormal() const;
    int QuestCountStory() const;
    int QuestCountFriends() const;
    int QuestCountDaily() const;
    int QuestCountMain() const;
    // Whether the character offers a friendship quest now.
    bool FriendQuestAvailable(const Npc::NpcProto& npc) const;

    // --- Progress
    bool IsTutorialStepCompleted(std::string_view stepId) const;
    // Counts a step as completed from now on, also after refreshes that don't know it yet. False if it was,
    // or has no name.
    bool LocallyCacheTutorialStep(const std::string& stepId);
    using IInventoryManager::IsClientFeatureAvailable;
    bool IsClientFeatureAvailable(std::string_view flag) const override;
    bool CanShowTotem() const;
    bool CanShowExplorerPoints() const;
    bool IsBoostActive(Modifier::ModifierType boostType) const;
    bool LostRewardsExists() const;
    // For some of it.
    bool HasRoomForLostRewards() const;

    // --- Possessions of which there is one
    const Inventory::AvatarProto& Avatar() const;  // a plain one as long as there is none
    bool HasPersonalSettlement() const;
    // Stays when the server no longer tells of it.
    const Rpc::SoloSettlementProto& SoloSettlement() const;
    bool HasSoloSettlement() const;

    // The balances as they were before a mini-game, from its start to the end of its results.
    void PrepPregameCurrency();
    void ReleasePregameCurrency() { _preGameCurrency.reset(); }
    const std::optional<Resource::CurrencyProto>& PreGameCurrency() const { return _preGameCurrency; }

private:
    void OnInventoryUpdated();
    void OnTutorialStepsUpdated(const CompletedTutorialStepsUpdatedSignal& signal);
    void TakeTutorialSteps(const auto& steps);
    const Inventory::LimitsProto& Limits() const;
    template <class Test>
    int CountCards(Test test) const;
    std::vector<HeldQuest> QuestsOfType(std::initializer_list<std::string_view> types) const;

    Inject<PlayerInventoryUpdate> _inventory;
    Inject<InventoryApi> _inventoryApi;
    Inject<CardApi> _cardApi;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    std::set<std::string, std::less<>> _completedTutorialSteps, _newTutorialSteps;
    std::shared_ptr<const Rpc::SoloSettlementProto> _soloSettlement;
    std::optional<Resource::CurrencyProto> _preGameCurrency;
    const std::unique_ptr<Inventory::AvatarProto> _firstLook;  // as long as they have chosen none
};

}  // namespace Orvex
