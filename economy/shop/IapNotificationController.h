#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/ui/Widgets.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class IInventoryManager;
class IPlayerProfileManager;
class PurchaseApi;

// A mark on the way to the shop, as long as that has a free ticket which the player hasn't seen today.
class IapNotificationController : public Component {
public:
    void OnCreate() override;
    bool TicketPipFeatureAllowed() const;

private:
    Task<> CheckStore();
    void CheckIfStoreReset();
    bool PipClearedByUser() const;

    Slot<Panel> _notificationPip{this, "notificationPip"};
    Inject<Engine::StoredSettings> _settings;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<IInventoryManager> _inventoryManager;
    Inject<IPlayerProfileManager> _profile{Need::Optional};
    Inject<PurchaseApi> _store;
};

}  // namespace Orvex
