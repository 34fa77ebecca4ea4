#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

class Inbox;
class InventoryApi;
class PlayerInventoryUpdate;

// How much is new in the journal: letters, news and quests that are done. Hidden without any.
class NotificationBadge : public Label {
public:
    bool CountCompletedQuests = true, CountInboxNotifications = true;
    int GetNotifications() const;
    // Where quests show by themselves.
    void CountOnlyLetters();

    void OnCreate() override;

private:
    int CompletedQuests() const;
    void Refresh();

    Inject<Inbox> _inbox;
    Inject<InventoryApi> _inventoryApi;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
