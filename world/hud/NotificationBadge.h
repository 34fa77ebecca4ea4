#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryApi;
class InventoryManager;
class NewsApi;
class PlayerInventoryUpdate;

// How much is new in the journal: letters, news and quests that are done. Hidden without any.
class NotificationBadge : public Label {
public:
    bool CountCompletedQuests = true, CountInboxNotifications = true;
    int GetNotifications() const;

    void OnCreate() override;

private:
    int UnreadLetters() const;
    int ReturningPlayerLetters() const;
    int UnreadNews() const;
    int CompletedQuests() const;
    void Refresh();

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<NewsApi> _news;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
