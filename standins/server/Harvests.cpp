#include "standins/server/Harvests.h"

#include "services/inventory/Currency.h"
#include "services/minigames/FabledHarvest.h"
#include "standins/server/GameWorld.h"

namespace Orvex::StandIns {

using namespace FabledHarvest;
using Settings = Gmt::FabledHarvestPropertiesProto;

// --- When and where

// One settlement in three has one at any time, for most of an hour; another one has it next.
static FabledHarvestEventProto EventAt(const GameWorld& world, const std::string& place, int64_t order) {
    const auto& spawn = world.Settings<Settings>().spawn_properties();
    int64_t turn = world.Seconds() / std::max(spawn.window_duration_s(), 1);
    if ((turn + order) % 3 == 2) ++turn;
    FabledHarvestEventProto event;
    if ((turn + order) % 3) return event;
    event.set_id("harvest-" + place + "-" + std::to_string(turn));
    event.set_start_time_s(turn * spawn.window_duration_s());
    event.set_difficulty(1 + int(turn / 3 % 3));
    event.set_poi_id(place);
    return event;
}

void AnnounceHarvests(GameWorld& world) {
    int64_t order = 0;
    for (const auto& [id, object] : InOrder(world.State().map_objects())) {
        if (!object->object().static_object().has_settlement_info()) continue;
        const FabledHarvestEventProto event = EventAt(world, id, order++);
        if (object->object().static_object().fabled_harvest().id() == event.id()) continue;
        auto& place = *world.EditPlace(id)->mutable_object()->mutable_static_object();
        *place.mutable_fabled_harvest() = event;
        if (event.id().empty()) place.clear_fabled_harvest();
    }
}

const Orvex::Rpc::Entity* PlaceOfHarvest(const GameWorld& world) {
    for (const auto& [id, object] : InOrder(world.State().map_objects()))
        if (const auto& place = object->object().static_object();
            place.has_fabled_harvest() && HasEventStarted(place.fabled_harvest(), world.Seconds()))
            return &object->object();
    return nullptr;
}

// --- In a room

FabledHarvestRoomProto* FindRoom(Harvest& harvest, int64_t id) {
    for (auto& entry : *harvest.mutable_event()->mutable_rooms())
        if (entry.key() == id) return entry.mutable_value();
    return nullptr;
}
PlayerFabledHarvestStateProto* FindIn(FabledHarvestRoomProto& room, const std::string& player) {
    auto& players = *room.mutable_players();
    const auto found = std::ranges::find(players, player, &PlayerFabledHarvestStateProto::player_id);
    return found == players.end() ? nullptr : &*found;
}

void Enter(FabledHarvestRoomProto& room, const std::string& player, bool isTotem) {
    auto& entry = *room.add_players();
    entry.set_player_id(player);
    entry.set_state(entry.JOINED);
    entry.set_is_totem(isTotem);
    (*room.mutable_state()->mutable_player_states())[player] = entry;
}

FabledHarvestRoomProto& OpenRoom(GameWorld& world, Harvest& harvest, const std::string& player) {
    constexpr int64_t kFirstMs = 2500, kApartMs = 3500;
    auto& entry = *harvest.mutable_event()->add_rooms();
    entry.set_key(harvest.event().rooms_size());
    auto& room = *entry.mutable_value();
    room.set_id(entry.key());
    room.set_starting_player_id(player);
    room.set_start_time_s(world.Seconds() + world.Settings<Settings>().game_start_time_wait_period());
    int64_t next = world.Now() + kFirstMs;
    for (const auto& [id, account] : InOrder(world.State().accounts())) {
        if (!account->has_habits()) continue;
        auto& guest = *harvest.add_guests();
        guest.set_room(entry.key());
        guest.set_player(id);
        guest.set_next_ms(std::exchange(next, next + kApartMs));
    }
    return room;
}

static const FabledHarvestDifficultyRewardsProto& GoalOf(const GameWorld& world, const Harvest& harvest) {
    const auto& all = world.Settings<Settings>().difficulty_rewards();
    const auto found = all.find(harvest.event().difficulty());
    return found == all.end() ? FabledHarvestDifficultyRewardsProto::default_instance() : found->second;
}

void Book(GameWorld& world, Harvest& harvest, FabledHarvestRoomProto& room, const std::string& player,
          const FabledHarvestDiceRollProto& roll) {
    auto* entry = FindIn(room, player);
    if (!entry) return;
    const int amount =
        world.Settings<Settings>().resource_amount_per_roll() * (roll.dice_value() == roll.DOUBLE ? 2 : 1);
    for (const int type : roll.resource_type())
        if (type <= Resource::ORE) (*entry->mutable_resources_collected())[type] += amount;
    (*room.mutable_state()->mutable_player_states())[player] = *entry;
    const auto total = TotalEarnedResources(room.state());
    room.set_game_complete(PercentCompletion(total, GoalOf(world, harvest).target_amount_per_resource()) >=
                           1);
}

// People aim at what the room still lacks, and don't always hit.
static FabledHarvestDiceRollProto Throw(GameWorld& world, const Harvest& harvest,
                                        const FabledHarvestRoomProto& room) {
    const auto earned = TotalEarnedResources(room.state());
    const auto& goal = GoalOf(world, harvest).target_amount_per_resource();
    std::vector<Resource::ResourceType> lacking;
    for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
        if (const auto resource = Resource::ResourceType(type);
            Amount(earned, resource) < Amount(goal, resource))
            lacking.push_back(resource);
    FabledHarvestDiceRollProto roll;
    roll.set_multiplier(1);
    if (lacking.empty() || !world.Draw(5)) return roll;
    roll.add_resource_type(lacking[size_t(world.Draw(int(lacking.size())))]);
    if (!world.Draw(3)) roll.add_resource_type(Resource::ResourceType(Resource::GRAIN + world.Draw(5)));
    if (!world.Draw(6)) roll.set_dice_value(roll.DOUBLE);
    return roll;
}

// What a guest does next, and how many milliseconds later the next thing comes; 0 when all is over.
static int64_t Act(GameWorld& world, Harvest& harvest, const Guest& guest, int64_t now) {
    constexpr int64_t kUntilReady = 3000, kLeast = 4500;
    auto* room = FindRoom(harvest, guest.room());
    const auto& settings = world.Settings<Settings>();
    if (!room || IsGameOver(*room, settings, harvest.event().difficulty(), now / 1000)) return 0;
    auto* entry = FindIn(*room, guest.player());
    if (!entry) {
        if (room->players_size() >= settings.max_players_per_room()) return 0;
        return Enter(*room, guest.player(), false), kUntilReady;
    }
    entry->set_is_ready(true);
    if (now < room->start_time_s() * 1000) return room->start_time_s() * 1000 - now + world.Draw(3000);
    Book(world, harvest, *room, guest.player(), Throw(world, harvest, *room));
    return kLeast + world.Draw(4000);
}

Harvest* FindHarvest(GameWorld& world, const std::string& id) {
    if (!world.State().harvests().contains(id)) {
        const auto& places = world.State().map_objects();
        const auto place = std::ranges::find_if(places, [&](const auto& entry) {
            return !id.empty() && entry.second.object().static_object().fabled_harvest().id() == id;
        });
        if (place == places.end()) return nullptr;
        *world.Edit(&World::mutable_harvests, id).mutable_event() =
            place->second.object().static_object().fabled_harvest();
    }
    Harvest& harvest = world.Edit(&World::mutable_harvests, id);
    // One after the other, as it would have been had somebody watched all the time.
    while (!harvest.guests().empty()) {
        auto& guests = *harvest.mutable_guests();
        const auto next = std::ranges::min_element(guests, {}, &Guest::next_ms);
        if (next->next_ms() > world.Now()) break;
        const int64_t pause = Act(world, harvest, *next, next->next_ms());
        next->set_next_ms(next->next_ms() + pause);
        if (!pause) guests.erase(next);
    }
    return &harvest;
}

}  // namespace Orvex::StandIns
