/*
 * Measures how fast the player's holdings take in changes from the server: a full inventory of
 * 2000 entries, and ten changes to one that is already there. Entries builds the messages before
 * the timing starts, so only Apply is measured.
 */
#include <benchmark/benchmark.h>

#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "services/inventory/Holdings.h"

namespace Orvex {
namespace {

using Corvane::Platform::Inventory::InventoryDeltaProto;

// Cards, places and quests of somebody who has played for long.
InventoryDeltaProto Entries(int count) {
    InventoryDeltaProto delta;
    for (int i = 0; i < count; ++i) {
        Inventory::OrvexInventoryItemProto item;
        const std::string id = "0123456789abcdef" + std::to_string(i);
        // Of 2000 entries, 500 are places, 100 are quests and 1400 are cards. The two tests never
        // meet, since a number that leaves 1 when divided by 20 is not a multiple of 4.
        if (i % 4 == 0) {
            item.mutable_harvested_poi()->set_id(id);
            item.mutable_harvested_poi()->set_last_harvested(1'800'000'000);
        } else if (i % 20 == 1) {
            item.mutable_quest()->set_id(id);
            item.mutable_quest()->set_npc_id("2fd77f15");
            item.mutable_quest()->add_objectives()->mutable_walk_objective()->set_paces_goal(500);
        } else {
            item.mutable_card()->set_uid(id);
            item.mutable_card()->set_id("1b47e870");
            item.mutable_card()->set_source_display_name("The old mill by the river");
        }
        delta.add_inventory_item()->set_item(item.SerializeAsString());
    }
    return delta;
}

// To stay under 5 ms.
void FullInventory(benchmark::State& state) {
    const InventoryDeltaProto all = Entries(2000);
    // Kept across the iterations, so only the first one fills empty holdings. The later ones apply
    // the same 2000 entries over themselves.
    Holdings held;
    for (auto _ : state) held.Apply(all);
}
BENCHMARK(FullInventory)->Unit(benchmark::kMillisecond);

// Ten changes among all that, to stay under 0.1 ms.
void InventoryChanges(benchmark::State& state) {
    Holdings held;
    held.Apply(Entries(2000));
    // Uses the ids of the first ten entries already held, so these are changes and not additions:
    // three places, one quest and six cards.
    InventoryDeltaProto changes = Entries(10);
    // Entries leaves this at 0. Apart from the number of entries, it is all that sets this message
    // apart from the full one.
    changes.set_original_timestamp(1);
    for (auto _ : state) held.Apply(changes);
}
BENCHMARK(InventoryChanges)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Orvex
