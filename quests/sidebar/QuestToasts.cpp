/*
 * Notices what changes in the player's quests and tells it in notes on the map, one at a time.
 * Each inventory update makes Compare take a new snapshot and hold it against the last one;
 * differences become notices in a queue. ShowAll empties the queue, waiting for the map before a
 * note and for its end after it. A notice holds a key and no pointer, so Show looks the quest up
 * anew.
 */
#include "quests/sidebar/QuestToasts.h"

#include "app/screens/ScreenHistoryManager.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/quests/ObjectiveProgress.h"

namespace Orvex {

using Inventory::QuestStatusProto;

void QuestToasts::OnCreate() {
    // Taken before the first update arrives, so quests already held at the start aren't announced
    // as new.
    _known = Look();
    On<InventoryApiUpdatedSignal>(&QuestToasts::Compare);
}

std::map<std::string, QuestToasts::Known> QuestToasts::Look() const {
    std::map<std::string, Known> quests;
    for (const QuestStatusProto& status : _inventory->Held().All<QuestStatusProto>()) {
        // The giver is part of the key, so the same quest from two people is followed as two.
        Known& quest = quests[status.id() + status.npc_id()];
        quest.isCompleted = status.completed();
        // Whole tenths, rounded down, keep small steps quiet: from 0.32 to 0.38 both are 3, while
        // 0.42 makes 4 and is told.
        for (const auto& objective : status.objectives())
            quest.tenths.push_back(int(ProgressOf(objective).Fraction() * 10));
    }
    return quests;
}

void QuestToasts::Compare() {
    const auto before = std::exchange(_known, Look());
    for (const auto& [key, now] : _known) {
        const auto last = before.find(key);
        if (last == before.end()) {
            Add({key, ToastType::QuestAccepted});
        } else if (now.isCompleted && !last->second.isCompleted) {
            Add({key, ToastType::QuestCompleted});
        } else {
            // Finds the first objective that differs and tells it if it rose: from {3, 5} to {3,
            // 6} the notice names objective 1.
            const auto [done, was] = std::ranges::mismatch(now.tenths, last->second.tenths);
            if (done != now.tenths.end() && was != last->second.tenths.end() && *done > *was)
                Add({key, ToastType::QuestUpdated, int(done - now.tenths.begin())});
        }
    }
}

// Only the latest of each quest is still of interest.
void QuestToasts::Add(Notice notice) {
    std::erase_if(_notices, [&](const Notice& other) { return other.quest == notice.quest; });
    _notices.push_back(std::move(notice));
    // A running ShowAll will reach the new notice by itself; a second one would show two notes at
    // once.
    if (!_showing.Running()) _showing = ShowAll();
}

Task<> QuestToasts::ShowAll() {
    while (!_notices.empty()) {
        co_await Until([this] { return _screens->CurrentScreenId() == kWorldView; });
        // Taken after the wait, since Add may have replaced notices meanwhile. Add puts one in for
        // those it removes, so the queue isn't empty here.
        const Notice notice = std::move(_notices.front());
        _notices.pop_front();
        const Ref<QuestProgressToast> toast = Show(notice);
        // The reference turns empty when the note destroys itself; if Show returned none, the loop
        // goes straight on.
        co_await Until([&toast] { return !toast; });
    }
}

Ref<QuestProgressToast> QuestToasts::Show(const Notice& notice) {
    const auto* status = _inventory->Held().Find<QuestStatusProto>(notice.quest);
    const auto* quest = status ? FindById(_inventoryApi->QuestList->quests(), status->id()) : nullptr;
    if (!quest) return nullptr;  // it has been handed in meanwhile
    auto& toast = _notes->Host().Create<QuestProgressToast>();
    if (notice.type == ToastType::QuestUpdated)
        toast.Init(*quest, *status, status->objectives(notice.objective));
    else
        toast.InitAccepted(*quest, *status, notice.type);
    return toast;
}

}  // namespace Orvex
