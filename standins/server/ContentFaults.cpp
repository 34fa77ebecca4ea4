/*
 * Checks the content of the game against itself and against the ids that the client names, and
 * describes each fault in a line of text. FaultsOf first gathers the ids of each kind of rule into
 * sets, then goes through the rules again and looks up in those sets what they name. The sets
 * therefore have to be complete before the first look-up. The content isn't changed; the caller
 * gets the lines in the order of the checks, and none when nothing was found.
 */
#include "standins/server/ContentFaults.h"

#include <bit>
#include <set>

#include "guide/TutorialSteps.h"
#include "protocol/server/World.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/ClientFeatureFlags.h"

namespace Orvex::StandIns {
namespace {

using Ids = std::vector<std::string>;

// The ids of a list of KnownIds.h, each of which is nothing but names with their ids.
template <class Rows>
auto IdsIn(const Rows& rows) {
    // Reads the whole list as an array of pointers. This compiles only if the list is trivially
    // copyable and its size is a whole number of pointers. No entry may be null, because FaultsOf
    // makes a string_view of each.
    return std::bit_cast<std::array<const char*, sizeof(Rows) / sizeof(const char*)>>(rows);
}

}  // namespace

std::vector<std::string> FaultsOf(const Content& rules) {
    std::vector<std::string> faults;
    // Each list is checked by itself, so a card and a quest may share an id. An id that stands
    // three times gives two lines.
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
    // Takes whatever holds names: arrays of C strings, repeated fields or a small Ids list made on
    // the spot. An empty name passes, because protobuf gives an empty string for a field that
    // isn't set.
    const auto expect = [&](const std::set<std::string>& known, const auto& named, const std::string& by) {
        for (const std::string_view name : named)
            if (const std::string id(name); !id.empty() && !known.contains(id))
                faults.push_back(by + " names " + id + ", which is missing");
    };

    const std::string client = "the client";
    expect(loot, IdsIn(Known::Loot), client);
    expect(loot, IdsIn(MainLootPacks), client);
    expect(items, IdsIn(Known::ShopItems), client);
    expect(cards, IdsIn(Known::Cards), client);
    expect(buildings, IdsIn(Known::Buildings), client);
    expect(quests, IdsIn(Known::Quests), client);
    expect(quests, IdsIn(MainQuestIds), client);
    expect(people, IdsIn(Known::People), client);
    expect(achievements, IdsIn(Known::Achievements), client);
    // The name of the flag itself is the id here, so a new flag also needs a setting that has a
    // client_ui_unlock of that name.
    for (const EnumEntry& flag : EnumEntries(ClientFeatureFlags()))
        expect(unlocks, Ids{std::string(flag.Name)}, client);

    // Both directions are looked up, but only for whether the id exists, not whether card and
    // building point back at each other.
    for (const auto& card : rules.card()) expect(buildings, Ids{card.building_id()}, card.id());
    for (const auto& building : rules.building()) expect(cards, Ids{building.card_id()}, building.id());
    for (const auto& level : rules.level())
        expect(loot, Ids{level.level_rewards().loot_package_id()}, "level " + std::to_string(level.level()));
    // Each unlock belongs to one quest at most. When two name it, the one that stands later in the
    // list is reported.
    std::set<std::string> opened;
    for (const auto& quest : rules.quest()) {
        expect(loot, Ids{quest.rewards().loot_package_id()}, quest.id());
        expect(unlocks, quest.client_ui_unlock_id(), quest.id());
        for (const std::string& id : quest.client_ui_unlock_id())
            if (!opened.insert(id).second) faults.push_back(quest.id() + " opens " + id + " once more");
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
        // There is no need to ask what kind of object this is: the kinds that aren't set read as
        // empty messages, whose empty ids expect passes over.
        const auto& object = site.object();
        expect(people, Ids{object.npc_object().npc_id()}, object.id());
        expect(loot, Ids{object.resource_object().loot_pack_id(), object.scroll_object().loot_pack_id()},
               object.id());
        expect(cards, Ids{object.card_object().card_id()}, object.id());
        // Without has_park_region() every other kind of site would be reported too, since an unset
        // region reads as one with 0 resources.
        if (object.has_park_region() && object.park_region().resource_distribution_size() < 3)
            faults.push_back(object.id() + " needs three resources");
    }
    for (const auto& entry : rules.settings()) {
        expect(items, Ids{entry.clothing().store_item_id(), entry.banner_customization().store_item_id()},
               entry.template_id());
        expect(cards, entry.player_properties().starting_unlockable_cards(), entry.template_id());
        const auto& achievement = entry.achievement();
        // Levels are keyed from 0 without a gap. With goals for 0, 1 and 3 and a max_level of 4,
        // the count stops at 2 and level 2 is reported. Player::Count relies on this, as it reads
        // the goals with at(). An entry without an achievement has max_level 0 and passes.
        uint32_t goals = 0;
        while (achievement.achievement_level().contains(goals)) ++goals;
        if (goals < achievement.max_level())
            faults.push_back(achievement.id() + " has no goal for level " + std::to_string(goals));
        for (const auto& [level, reward] : achievement.reward_level())
            expect(loot, Ids{reward.loot_package_id()}, achievement.id());
        for (const auto& [level, difficulty] : entry.fabled_harvest_properties().difficulty_rewards()) {
            const auto& rewards = difficulty.rewards();
            const auto has = [&](auto fits) { return std::ranges::any_of(rewards, fits); };
            if (!has([](const auto& reward) { return reward.min_percentage() == 100; }) ||
                !has([](const auto& reward) { return reward.min_percentage() <= -10000; }))
                faults.push_back("Fabled Harvests of difficulty " + std::to_string(level) +
                                 " lack a reward for 100 percent or a board");
            // Rewards below 0, such as the one at -10000 or less, aren't held to the list of loot.
            for (const auto& reward : rewards)
                if (reward.min_percentage() >= 0)
                    expect(loot, Ids{reward.loot_package_id()}, entry.template_id());
        }
    }
    return faults;
}

}  // namespace Orvex::StandIns
