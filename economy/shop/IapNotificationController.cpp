/*
 * Decides when the mark for a free ticket shows, from the store's items and two stored values:
 * whether the player has cleared the mark, and when that is next forgotten. Opening the world view
 * asks the store again, and opening the shop clears a visible mark. The reset is checked once, on
 * creation.
 */
#include "economy/shop/IapNotificationController.h"

#include "app/screens/ScreenHistoryManager.h"
#include "economy/EconomySignals.h"
#include "engine/device/StoredSettings.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/Feature.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/IInventoryManager.h"
#include "services/inventory/PurchaseApi.h"
#include "services/player/IPlayer.h"

namespace Orvex {

static constexpr const char *kCleared = "Iap_Notify_Pip_Cleared_State", *kReset = "Iap_Store_Reset_Time";

void IapNotificationController::OnCreate() {
    _notificationPip->Hide();
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        if (signal.Screen == kWorldView && TicketPipFeatureAllowed()) CheckStore();
    });
    On<IAPScreenOpenedSignal>([this] {
        // A visit while no mark is showing is not stored as cleared, so a ticket that turns up
        // later can still raise it.
        if (!TicketPipFeatureAllowed() || !_notificationPip->Host().Active()) return;
        _notificationPip->Hide();
        _settings->SetInt(kCleared, 1);
    });
    if (TicketPipFeatureAllowed()) CheckIfStoreReset();
}

bool IapNotificationController::TicketPipFeatureAllowed() const {
    // Without a profile manager the feature counts as locked.
    return _profile && _profile->CheckFeatureUnlocked(Feature::IAP_FEATURES) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS);
}

bool IapNotificationController::PipClearedByUser() const { return _settings->GetInt(kCleared) != 0; }

Task<> IapNotificationController::CheckStore() {
    const auto reply = co_await _store->GetStoreItems(true);
    // A failed or empty reply leaves the mark as it was.
    if (!reply.Success() || reply->items().empty()) co_return;
    if (!FindById(reply->items(), Known::ShopItems.FreeFabledTicket))
        _notificationPip->Hide();
    else if (!PipClearedByUser())
        _notificationPip->Show();
}

// Times are those of the player's clock. After some days away each start catches up one.
void IapNotificationController::CheckIfStoreReset() {
    const int64_t now = Utils::Epoch::ToEpochTime(DateTime::Now());
    const int hour = _gameMaster->PlayerProperties().daily_stats_starting_hour();
    // With hour 5 and nothing stored, a start at 9:00 finds today's 5:00 passed, forgets the
    // clearing and stores tomorrow's 5:00. A start at 3:00 returns and stores nothing.
    const int64_t reset = _settings->GetInt(kReset, int(Utils::Epoch::Today()) + hour * Utils::Epoch::HOUR);
    if (now < reset) return;
    _settings->DeleteKey(kCleared);
    _settings->SetInt(kReset, int(reset + Utils::Epoch::DAY));
    CheckStore();
}

}  // namespace Orvex
