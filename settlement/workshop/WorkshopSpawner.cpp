#include "settlement/workshop/WorkshopSpawner.h"

#include "app/features/ClientFeatureFlags.h"
#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"
#include "economy/cards/CardTakers.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/IPlayer.h"

namespace Orvex {

bool WorkshopSpawner::InsideWorkshop() const {
    return !_inventory->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW);
}
bool WorkshopSpawner::HasWayOut() const {
    return IsHeard<DevCardTappedSignal<CardUse::Play>>(*this) && ScreenEntry::Find("QuestInbox");
}

void WorkshopSpawner::OnCreate() {
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        if (signal.Screen != ScreenHistoryManager::kHome || !InsideWorkshop() || !HasWayOut()) return;
        if (!_player->PlayerFaction()) return;  // whoever has none chooses it first
        Fire(CloseScreenSignal{"IntroTutorial"});
        Fire(OpenScreenSignal{"Workshop"});
    });
}

}  // namespace Orvex
