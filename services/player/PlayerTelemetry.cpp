/*
 * Feeds telemetry from the game's services in two ways. OnCreate adds handlers that push news of
 * friends, level, currency and inventory as the signals arrive, and Describe fills in a whole
 * PlayerState when the attributes ask for one. No copy of the player's state is kept here, so a
 * description is read afresh from the services. The handler for tutorial steps also tells first
 * completions from repeats and passes the first ones on to the inventory.
 */
#include "services/player/PlayerTelemetry.h"

#include "protocol/economy/Trading.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "rpc/RpcSignals.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/DailyRecapUtility.h"
#include "services/social/SocialApi.h"
#include "telemetry/OrvexTelemetry.h"
#include "telemetry/game/TelemetryUtility.h"

namespace Orvex {

using namespace Inventory;
using Corvane::Platform::Protos::ListFriendsResponse;

// Whether a friend's trade box waits to be opened.
static bool HasSentGift(const ListFriendsResponse::FriendSummaryProto& friendship) {
    // The friend's shared data is a serialized trading message. When nothing comes out of parsing,
    // the friend counts as having sent no gift, so this check has to stand before the status is
    // read.
    const auto trade = ParseMessage<Trading::OrvexTradingMessageProto>(
        friendship.calling_game_data().shared_data().data_to_me());
    return trade && trade->trade_offer().trade_box().status() == TradeBoxProto::SENT;
}

void PlayerTelemetry::OnCreate() {
    // The answer goes back through isFirst to whoever raised CompletingStep. A step that the
    // inventory already knows as completed is not sent again.
    _telemetry->CompletingStep.Add(*this, [this](const std::string& step, bool& isFirst) {
        isFirst = !_inventoryManager->IsTutorialStepCompleted(step);
        if (isFirst) _inventoryApi->AddPlayerCompletedTutorialStep(step);
    });
    _attributes->Asked.Add(*this, &PlayerTelemetry::Describe);
    On<MimeoAuthReadySignal>([this] { AskForFriends(); });
    On<FriendListUpdated>([this](const FriendListUpdated& signal) {
        // Just the count is given here and the gift flag keeps its default; the cross-game list
        // below supplies both.
        _attributes->OnFriendListUpdated(PlayerState::Friends{.Count = signal.Friends.friend__size()});
    });
    On<CrossGameFriendsListUpdated>([this](const CrossGameFriendsListUpdated& signal) {
        const auto& friends = signal.Friends.friend_summary();
        _attributes->OnFriendListUpdated(
            PlayerState::Friends{friends.size(), std::ranges::any_of(friends, HasSentGift)});
    });
    On<PlayerStatsUpdatedSignal>([this](const PlayerStatsUpdatedSignal& signal) {
        _attributes->OnPlayerStatsUpdated(int32_t(signal.Stats.level()));
    });
    // No amounts are handed over with these two; Describe reads the balances and holdings when it
    // is asked.
    On<PlatformApiCurrencySignal>([this] { _attributes->OnCurrencyUpdated(); });
    On<InventoryApiUpdatedSignal>([this] { _attributes->OnInventoryUpdated(); });
}

Task<> PlayerTelemetry::AskForFriends() {
    // The result of the call is not looked at: what is known after the wait gets reported,
    // whatever came of it.
    co_await _social->GetFriendCount();
    _attributes->OnFriendListUpdated(_attributes->KnownFriends());  // none where that can't be asked
}

void PlayerTelemetry::Describe(PlayerState& player) const {
    const Holdings& held = _inventory->Held();
    player.Faction = EnumText(_playerApi->PlayerFaction());
    player.Nickname = _playerApi->Player().nickname();
    player.OnboardingComplete = _inventoryManager->IsTutorialStepCompleted("V3_MAIN_QUEST_STEP_CORE_FTUE");
    player.NextLevelProgress = _profile->ProgressToNextLevel();
    player.HasExceededDailyGoldEarning = _profile->HasExceededDailyGoldEarning();
    // True for a medal and for a gift alike, once the recap's own conditions on level, gate and
    // earlier days hold.
    player.CanCollectDailyReward = _recap->IsDailyRecapAvailable();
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
    // The order of BuildingCards decides: if the second and third card are held, the title of the
    // second is returned. No other test is made, and an empty title means that none is held.
    for (const Card::CardProto* card : _cardApi->BuildingCards())
        if (_inventoryManager->HasCardInInventory(*card)) return card->title();
    return "";
}

}  // namespace Orvex
