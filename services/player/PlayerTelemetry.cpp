#include "services/player/PlayerTelemetry.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "telemetry/OrvexTelemetry.h"
#include "telemetry/game/TelemetryUtility.h"

namespace Orvex {

using namespace Inventory;

void PlayerTelemetry::OnCreate() {
    _telemetry->CompletingStep.Add(*this, [this](const std::string& step, bool& isFirst) {
        isFirst = !_inventoryManager->IsTutorialStepCompleted(step);
        if (isFirst) _inventoryApi->AddPlayerCompletedTutorialStep(step);
    });
    _attributes->Asked.Add(*this, &PlayerTelemetry::Describe);
    _attributes->OnFriendListUpdated({});  // until somebody knows them
    On<PlayerStatsUpdatedSignal>([this](const PlayerStatsUpdatedSignal& signal) {
        _attributes->OnPlayerStatsUpdated(int32_t(signal.Stats.level()));
    });
    On<PlatformApiCurrencySignal>([this] { _attributes->OnCurrencyUpdated(); });
    On<InventoryApiUpdatedSignal>([this] { _attributes->OnInventoryUpdated(); });
}

void PlayerTelemetry::Describe(PlayerState& player) const {
    const Holdings& held = _inventory->Held();
    player.Faction = EnumText(_playerApi->PlayerFaction());
    player.Nickname = _playerApi->Player().nickname();
    player.OnboardingComplete = _inventoryManager->IsTutorialStepCompleted("V3_MAIN_QUEST_STEP_CORE_FTUE");
    player.Gold = _inventory->Balances().gold();
    player.TotemTokens = _inventory->Balances().totem();
    player.TradeBoxes = int32_t(held.All<TradeBoxProto>().size());
    player.BuildableBuilding = BuildableBuilding();
    player.HasMinigameCards = _inventoryManager->HasMinigameCard();
    player.CanCraftBuilding = _crafting->CanCraftBuilding();
    player.CanUnlockBuilding = _crafting->CanResearchNextCard();
    player.HasCompletedQuests = !held.All<CompletedQuestProto>().empty();
    player.HasPersonalTotem = !held.Get<PersonalTotemProto>().totem_id().empty();
    player.HasSentTrade = _inventoryManager->IsTutorialStepCompleted("HAS_SENT_TRADE");
    player.ResourceCardsFull = _inventoryManager->ResourceCardsFull();
    player.DevCardsFull = _inventoryManager->DevCardsFull();
}

std::string PlayerTelemetry::BuildableBuilding() const {
    for (const Card::CardProto* card : _cardApi->BuildingCards())
        if (_inventoryManager->HasCardInInventory(*card)) return card->title();
    return "";
}

}  // namespace Orvex
