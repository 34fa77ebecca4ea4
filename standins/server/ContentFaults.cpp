#include "standins/server/ContentFaults.h"

#include <set>

#include "protocol/server/World.pb.h"

namespace Orvex::StandIns {
namespace {

using Ids = std::vector<std::string>;

// The client names these itself. Where one is missing a flow ends, or asks for it again and again.
const Ids kLoot = {"CORE_FTUE_PRELOAD_INVENTORY",
                   "SOLO_SETTLEMENT_PLACEMENT_CARD",
                   "SHRUB_TUTORIAL_1",
                   "SHRUB_TUTORIAL_2",
                   "SHRUB_TUTORIAL_3",
                   "V3_TUTORIAL_RESOURCE_CENTER_DISCOVER_POI",
                   "V3_TUTORIAL_RESOURCE_CENTER_HARVEST_0",
                   "V3_TUTORIAL_RESOURCE_CENTER_HARVEST_1",
                   "GRAIN_RC_TUTORIAL_TOKENS",
                   "LUMBER_RC_TUTORIAL_TOKENS",
                   "WOOL_RC_TUTORIAL_TOKENS",
                   "BRICK_RC_TUTORIAL_TOKENS",
                   "ORE_RC_TUTORIAL_TOKENS",
                   "V3_INVALID_PLACEMENT_REFUND_PS",
                   "V3_INVALID_PLACEMENT_REFUND_PPP",
                   "ONBOARDING_TOTEMS",
                   "ONBOARDING_TOTEMS_1",
                   "ONBOARDING_SEASON_72_HOUR_REWARD",
                   "ONBOARDING_EXPLORER_POINTS_UNLOCK",
                   "ONBOARDING_RP_UNLOCK_V2_2",
                   "ONBOARDING_PPP_MOVE_CARD",
                   "ONBOARDING_SOLO_MOVE_CARD",
                   "Onboarding_Hometown",
                   "1f5f498f",
                   "54be944b",
                   "e0b7037b",
                   "916c7a5e"};
const Ids kItems = {"33260f55", "5ff60d9f", "d8c55c6c", "4fd845b3", "853ceea8", "ae624437",
                    "9e6c9fbd", "84013af5", "74085607", "abb8f050", "f801f0e8", "471320aa_fab1freev2"};
const Ids kCards = {"4fd5296e", "1b47e870", "316623dd", "af2e95f",  "4ea8118e", "561012cb",
                    "c9d390e5", "f0e24468", "56465423", "e15f6653", "7bc80fce", "275"};
const Ids kBuildings = {"fa6a8b59", "d13360a3"};
const Ids kQuests = {"79a5ea80", "46214d4f", "45c9506e", "af106666", "a8476d90", "7ffd67c9"};
const Ids kPeople = {"2fd77f15"};
const Ids kUnlocks = {"FICTION_BRIDGE_SKIP"};
const Ids kAchievements = {"622d269c", "c820d686", "9c080cca", "531a7fef", "21ab6bf",  "5b0fdbc5",
                           "78a4d206", "5e708e14", "d1392e24", "544fa942", "ceb948e5", "4f314b90"};

}  // namespace

std::vector<std::string> FaultsOf(const Content& rules) {
    std::vector<std::string> faults;
    const auto ids = [&](const auto& list) {
        std::set<std::string> all;
        for (const auto& entry : list)
            if (!all.insert(entry.id()).second) faults.push_back(entry.id() + " stands twice");
        return all;
    };
    const auto cards = ids(rules.card()), buildings = ids(rules.building()), quests = ids(rules.quest()),
               loot = ids(rules.loot()), items = ids(rules.store_item()), trades = ids(rules.npc_trade()),
               people = ids(rules.npc());
    std::set<std::string> unlocks, achievements;
    for (const auto& entry : rules.settings()) {
        if (entry.has_client_ui_unlock()) unlocks.insert(entry.client_ui_unlock().id());
        if (entry.has_achievement()) achievements.insert(entry.achievement().id());
    }
    const auto expect = [&](const std::set<std::string>& known, const auto& named, const std::string& by) {
        for (const std::string& id : named)
            if (!id.empty() && !known.contains(id))
                faults.push_back(by + " names " + id + ", which is missing");
    };

    expect(loot, kLoot, "the client");
    expect(items, kItems, "the client");
    expect(cards, kCards, "the client");
    expect(buildings, kBuildings, "the client");
    expect(quests, kQuests, "the client");
    expect(people, kPeople, "the client");
    expect(unlocks, kUnlocks, "the client");
    expect(achievements, kAchievements, "the client");

    for (const auto& card : rules.card()) expect(buildings, Ids{card.building_id()}, card.id());
    for (const auto& building : rules.building()) expect(cards, Ids{building.card_id()}, building.id());
    for (const auto& level : rules.level())
        expect(loot, Ids{level.level_rewards().loot_package_id()}, "level " + std::to_string(level.level()));
    for (const auto& quest : rules.quest()) {
        expect(loot, Ids{quest.rewards().loot_package_id()}, quest.id());
        expect(unlocks, quest.client_ui_unlock_id(), quest.id());
    }
    for (const auto& post : rules.news()) expect(loot, Ids{post.loot_package_id()}, post.id());
    for (const auto& package : rules.loot()) {
        expect(cards, package.card_id(), package.id());
        expect(quests, package.quest_id(), package.id());
        expect(unlocks, package.client_ui_unlock_id(), package.id());
        for (const auto& lot : package.randomized_loot())
            for (const auto& card : lot.cards().potential_cards())
                expect(cards, card.card_ids(), package.id());
    }
    for (const auto& item : rules.store_item()) {
        expect(loot, Ids{item.items().lootpackage_id()}, item.id());
        expect(cards, item.items().dev_cards(), item.id());
    }
    for (const auto& npc : rules.npc()) {
        expect(quests, npc.inventory().quest_ids(), npc.id());
        expect(trades, npc.inventory().trades(), npc.id());
        expect(items, npc.inventory().offers(), npc.id());
        for (const auto& quest : npc.inventory().friendship_quest_ids())
            expect(quests, Ids{quest.key()}, npc.id());
    }
    expect(cards, rules.known_card(), "the newcomers' list");
    for (const auto& person : rules.person())
        expect(loot, person.loot(), person.account().player().nickname());
    for (const auto& site : rules.site()) {
        const auto& object = site.object();
        expect(people, Ids{object.npc_object().npc_id()}, object.id());
        expect(loot, Ids{object.resource_object().loot_pack_id(), object.scroll_object().loot_pack_id()},
               object.id());
        expect(cards, Ids{object.card_object().card_id()}, object.id());
        if (object.has_park_region() && object.park_region().resource_distribution_size() < 3)
            faults.push_back(object.id() + " needs three resources");
    }
    for (const auto& entry : rules.settings()) {
        expect(items, Ids{entry.clothing().store_item_id(), entry.banner_customization().store_item_id()},
               entry.template_id());
        expect(cards, entry.player_properties().starting_unlockable_cards(), entry.template_id());
        const auto& achievement = entry.achievement();
        for (uint32_t level = 0; level < achievement.max_level(); ++level)
            if (!achievement.achievement_level().contains(level))
                faults.push_back(achievement.id() + " has no goal for level " + std::to_string(level));
        for (const auto& [level, reward] : achievement.reward_level())
            expect(loot, Ids{reward.loot_package_id()}, achievement.id());
        for (const auto& [level, difficulty] : entry.fabled_harvest_properties().difficulty_rewards()) {
            const auto& rewards = difficulty.rewards();
            const auto has = [&](auto fits) { return std::ranges::any_of(rewards, fits); };
            if (!has([](const auto& reward) { return reward.min_percentage() == 100; }) ||
                !has([](const auto& reward) { return reward.min_percentage() <= -10000; }))
                faults.push_back("Fabled Harvests of difficulty " + std::to_string(level) +
                                 " lack a reward for 100 percent or a board");
            for (const auto& reward : rewards)
                if (reward.min_percentage() >= 0)
                    expect(loot, Ids{reward.loot_package_id()}, entry.template_id());
        }
    }
    return faults;
}

}  // namespace Orvex::StandIns
