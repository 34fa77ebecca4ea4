/*
 * Sends whoever asks for the world view to the workshop instead, as long as MAP_VIEW is
 * unavailable to them, they have a faction and the workshop can be left again.
 */
#include "settlement/workshop/WorkshopSpawner.h"

#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"
#include "economy/cards/CardTakers.h"
#include "guide/TutorialSignals.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/IPlayer.h"
#include "settlement/SettlementSignals.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

bool WorkshopSpawner::InsideWorkshop() const {
    return !_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW);
}
// Without a listener for played cards, or with a quest inbox that cannot open, the redirect is
// skipped and the workshop stays shut.
bool WorkshopSpawner::HasWayOut() const {
    return IsHeard<DevCardTappedSignal<CardUse::Play>>(*this) && CanOpen(*this, kQuestInbox);
}

void WorkshopSpawner::OnCreate() {
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        if (signal.Screen != kWorldView || !InsideWorkshop() || !HasWayOut()) return;
        if (!_playerApi->PlayerFaction()) return;  // whoever has none chooses it first
        Fire(CloseScreenSignal{kIntroTutorialScreen});
        Fire(OpenScreenSignal{kWorkshop});
    });
}

}  // namespace Orvex
