/*
 * Shows how many new inbox items and completed quests there are. The number is counted afresh on
 * creation, on each inventory update signal and when the quests are switched off, and the two
 * public flags decide which of the parts go into it.
 */
#include "world/hud/NotificationBadge.h"

#include "economy/Goods.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/Inbox.h"

namespace Orvex {

using namespace Inventory;

void NotificationBadge::OnCreate() {
    On<InventoryApiUpdatedSignal>(&NotificationBadge::Refresh);
    Refresh();
}

void NotificationBadge::CountOnlyLetters() {
    CountCompletedQuests = false;
    Refresh();
}

void NotificationBadge::Refresh() {
    const int count = GetNotifications();
    SetText(NumberText(count));
    Show(count > 0);
}

int NotificationBadge::GetNotifications() const {
    int count = 0;
    if (CountInboxNotifications && _inventory->HasInventory())
        count += int(std::ranges::count_if(_inbox->Items(), &InboxItem::IsNew));
    return CountCompletedQuests ? count + CompletedQuests() : count;
}

int NotificationBadge::CompletedQuests() const {
    const auto& known = _inventoryApi->QuestList->quests();
    // A completed status whose quest is not in the quest list is left out: three completed with
    // one unknown make 2.
    return int(std::ranges::count_if(_inventory->Held().All<QuestStatusProto>(), [&](const auto& status) {
        return status.completed() &&
               std::ranges::any_of(known, [&](const auto& quest) { return quest.id() == status.id(); });
    }));
}

}  // namespace Orvex
