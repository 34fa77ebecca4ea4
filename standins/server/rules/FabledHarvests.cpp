/*
 * Answers the requests around timed group harvests: looking them up, joining a room, sending dice,
 * starting early, collecting the reward and inviting others. Joining writes a Joined record under
 * the game id, and the later handlers reach the room through it. Rooms live inside the harvest's
 * event and are changed in place, while replies carry copies. The usual course is join, roll,
 * complete; completing marks the Joined record, which refuses a second reward and lets the player
 * join that harvest again.
 */
#include <nlohmann/json.hpp>

#include "protocol/player/FabledHarvestRpc.pb.h"
#include "services/inventory/Currency.h"
#include "services/minigames/FabledHarvest.h"
#include "standins/server/Actions.h"
#include "standins/server/Harvests.h"
#include "standins/server/Neighbourhood.h"

namespace Orvex::StandIns {

using namespace FabledHarvest;
using namespace Inventory;
using Joined = JoinedFabledHarvestGameProto;
using Settings = Gmt::FabledHarvestPropertiesProto;

// Totals are worked out from the room's state at the time of the call, so this must come after a
// handler's last change to the room. The reply is a template parameter because joining, updating
// and starting each have a reply type of their own.
static void Tell(const Harvest& harvest, const FabledHarvestRoomProto& room, auto& reply) {
    reply.set_game_id(harvest.event().id());
    reply.set_start_time_s(harvest.event().start_time_s());
    reply.set_difficulty(harvest.event().difficulty());
    *reply.mutable_room() = room;
    *reply.mutable_state() = room.state();
    *reply.mutable_accumulated_resources() = TotalEarnedResources(room.state());
}

// The room that the player is in; null when they haven't joined.
static FabledHarvestRoomProto* RoomOf(Player& player, Harvest* harvest) {
    // A null harvest is accepted, so callers can pass on what FindHarvest gave them. A null room
    // can therefore mean two things, and callers with separate answers for them look at the
    // harvest again.
    const auto* game = harvest ? player.Find<Joined>(harvest->event().id()) : nullptr;
    return game ? FindRoom(*harvest, game->room_id()) : nullptr;
}

// Whoever lives here comes by themselves; others find it in their inbox and, unless they don't want that, on
// their phones.
static void Invite(Player& guest, const std::string& sender, const FabledHarvestEventProto& event) {
    constexpr const char* kTitle = "fabled_harvest_invite";
    // Accounts with habits get neither letter nor push; the invite handler brings their next visit
    // forward instead.
    if (guest.Account.has_habits()) return;
    auto& letter = *guest.Edit(&Account::mutable_notifications).Add();
    letter.set_notification_id(guest.World.NewId());
    letter.set_title_key(kTitle);
    letter.set_create_timestamp_ms(guest.World.Now());
    auto entries = nlohmann::json::array();
    // The same three pairs fill the letter's variables and the JSON array for the phones, so both
    // name the same place, game and sender.
    for (const auto& [name, value] : {std::pair("POI_ID", event.poi_id()), std::pair("GAME_ID", event.id()),
                                      std::pair("SENDER_ID", sender)}) {
        letter.add_variables()->set_name(name);
        // The entry added on the line above is the last one, which is what rbegin points to.
        letter.mutable_variables()->rbegin()->set_literal(value);
        entries.push_back({{"n", name}, {"l", value}});
    }
    // Refusing stops the push only: the letter is in the inbox by now.
    if (std::ranges::count(guest.Account.refused_notifications(), "fabled_harvest")) return;
    for (const auto& [token, player] : guest.World.Phones)
        if (player == guest.Id)
            guest.World.PushMessages.push_back({token, {{"t", kTitle}, {"v", entries.dump()}}});
}

// A totem's seat costs tokens as well.
static bool PayFor(Player& player, bool isTotem) {
    // Ticket and totem cost go into one price, so a single payment covers the seat.
    const auto pay = [&](Resource::ResourceType ticket) {
        Resource::CurrencyProto price;
        AddAmount(price, ticket, player.World.Settings<Settings>().ticket_cost_to_enter_game());
        if (isTotem)
            price.set_totem(player.World.Settings<Gmt::TotemPropertiesProto>().totem_fabled_harvest_cost());
        return player.Pay(price);
    };
    // The timed ticket is tried first. The other kind is tried only when that payment fails, so a
    // successful payment is never followed by a second one.
    return pay(Resource::FABLED_TIMED) || pay(Resource::FABLED);
}

// Finds a room that isn't over and has a free seat, or null. The loop runs to the end, so of
// several open rooms the last one listed wins. The pointer leads into the harvest itself, so
// whatever is done to the room stays.
static FabledHarvestRoomProto* OpenRoomOf(GameWorld& world, Harvest& harvest) {
    const auto& settings = world.Settings<Settings>();
    FabledHarvestRoomProto* open = nullptr;
    for (auto& entry : *harvest.mutable_event()->mutable_rooms())
        if (!IsGameOver(entry.value(), settings, harvest.event().difficulty(), world.Seconds()) &&
            entry.value().players_size() < settings.max_players_per_room())
            open = entry.mutable_value();
    return open;
}

// A totem can't begin a harvest: when somebody looks from afar, those who live there do.
static void BeginForTotems(Player& player, Harvest& harvest) {
    GameWorld& world = player.World;
    const MapObject* place = world.Place(harvest.event().poi_id());
    const auto& event = harvest.event();
    // The clock is put 60 seconds ahead for the end of the event: one that finishes in 40 seconds
    // counts as finished here, and no room is opened for so short a time. Players nearer than the
    // affect radius get no help, nor is a second room opened beside an open one.
    if (!place || !HasEventStarted(event, world.Seconds()) ||
        HasEventFinished(event, world.Settings<Settings>(), world.Seconds() + 60) ||
        OpenRoomOf(world, harvest) ||
        DistanceM(player.View, place->place()) < world.Settings<Gmt::PlayerPropertiesProto>().affect_radius())
        return;
    // Returning from inside the loop keeps it to one new room with one resident in it.
    for (const auto& [id, account] : InOrder(world.State().accounts()))
        if (account->has_habits()) return Enter(OpenRoom(world, harvest, id), id, false);
}

// The handlers capture nothing; what they need comes in through the player and the request. The
// table is static, so it outlives the call.
Actions FabledHarvestRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::GET_FABLED_HARVESTS>([](Player& player, const auto& request, auto& reply) {
            // Unknown ids are passed over, and NOT_FOUND is the answer only when no id led to a
            // harvest.
            for (const std::string& id : request.game_ids())
                if (Harvest* harvest = FindHarvest(player.World, id)) {
                    // Has to come before the copy, or the reply would lack a room opened just now.
                    BeginForTotems(player, *harvest);
                    *reply.add_events() = harvest->event();
                }
            return reply.events().empty() ? reply.NOT_FOUND : reply.SUCCESS;
        }),

        On<Method::JOIN_FABLED_HARVEST>([](Player& player, const auto& request, auto& reply) {
            const auto& settings = player.World.Settings<Settings>();
            const int64_t now = player.World.Seconds();
            Harvest* harvest = FindHarvest(player.World, request.game_id());
            if (!harvest) return reply.INVALID_HARVEST;
            if (!HasEventStarted(harvest->event(), now) || HasEventFinished(harvest->event(), settings, now))
                return reply.INVALID_TIME;
            if (const auto* game = player.Find<Joined>(request.game_id()); game && !HasRedeemed(*game))
                return reply.PLAYER_ALREADY_IN_GAME;
            // Null is no error for ordinary players, who get a new room below. That room is opened
            // only after payment, so a player who can't pay leaves no empty room behind. A totem
            // needs a room that is there already.
            FabledHarvestRoomProto* room = OpenRoomOf(player.World, *harvest);
            if (request.is_totem() && (!room || IsTotemNumberFull(*room, settings)))
                return reply.TOTEM_SLOT_UNAVAILABLE;
            if (!PayFor(player, request.is_totem())) return reply.NOT_ENOUGH_RESOURCES;
            if (!room) room = &OpenRoom(player.World, *harvest, player.Id);
            Enter(*room, player.Id, request.is_totem());
            auto& game = player.Change<Joined>(request.game_id());
            game.set_room_id(room->id());
            game.set_join_time(now);
            // On joining again this replaces the state left by the earlier, redeemed round.
            game.set_state(game.JOINED);
            Tell(*harvest, *room, reply);
            return reply.SUCCESS;
        }),

        // Dice count until the time for late answers is over. Whoever got no answer finds in the reply to a
        // mere question what of theirs has been counted.
        On<Method::GET_OR_UPDATE_FABLED_HARVEST>([](Player& player, const auto& request, auto& reply) {
            // Both limits are inclusive: 40 rolls of 4 tiles pass, while a 41st roll or a fifth
            // tile is refused.
            constexpr int kMostDice = 40, kMostTiles = 4;
            Harvest* harvest = FindHarvest(player.World, request.game_id());
            FabledHarvestRoomProto* room = RoomOf(player, harvest);
            if (!room) return harvest ? reply.PLAYER_NOT_IN_GAME : reply.INVALID_HARVEST;
            const auto& settings = player.World.Settings<Settings>();
            const int64_t now = player.World.Seconds();
            if (request.dice_rolls_size() > kMostDice) return reply.CHEAT_DETECTED;
            // Only requests with dice are refused before the start; those without must pass, since
            // players use them to set their readiness and see the room.
            if (!request.dice_rolls().empty() && now < room->start_time_s()) return reply.INVALID_TIME;
            // Decided once for the whole request. Rolls that come too late are left out, but the
            // request still succeeds and shows the final state.
            const bool isCounted = !ReadyToRedeemRewards(*room, settings, harvest->event().difficulty(), now);
            for (const auto& roll : request.dice_rolls()) {
                if (roll.resource_type_size() > kMostTiles) return reply.CHEAT_DETECTED;
                if (isCounted) Book(player.World, *harvest, *room, player.Id, roll);
            }
            // Readiness can change only before the start. Anything but READY takes it back, so a
            // client that asks again must repeat it. FindIn is used unchecked because joining has
            // seated the player in this room.
            if (now < room->start_time_s())
                FindIn(*room, player.Id)->set_is_ready(request.is_ready() == request.READY);
            Tell(*harvest, *room, reply);
            return reply.SUCCESS;
        }),

        On<Method::START_FABLED_HARVEST_NOW>([](Player& player, const auto& request, auto& reply) {
            Harvest* harvest = FindHarvest(player.World, request.game_id());
            FabledHarvestRoomProto* room = RoomOf(player, harvest);
            if (!room) return reply.PLAYER_NOT_IN_GAME;
            if (!std::ranges::all_of(room->players(), &PlayerFabledHarvestStateProto::is_ready))
                return reply.CANNOT_START_NOW;
            // The start can only move forward. With a start at 1000 and a timer of 10, asking at
            // 900 gives 910, while asking at 995 leaves it at 1000.
            room->set_start_time_s(std::min(
                room->start_time_s(),
                player.World.Seconds() + player.World.Settings<Settings>().start_now_timer_duration_s()));
            // Guests of this room are timed anew to match the earlier start. The room counts in
            // seconds and guests in milliseconds, hence the factor; the draw spreads them over
            // about three seconds.
            for (Guest& guest : *harvest->mutable_guests())
                if (guest.room() == room->id())
                    guest.set_next_ms(room->start_time_s() * 1000 + player.World.Draw(3000));
            Tell(*harvest, *room, reply);
            return reply.SUCCESS;
        }),

        On<Method::COMPLETE_FABLED_HARVEST>([](Player& player, const auto& request, auto& reply) {
            Harvest* harvest = FindHarvest(player.World, request.game_id());
            FabledHarvestRoomProto* room = RoomOf(player, harvest);
            if (!room) return harvest ? reply.NOT_IN_HARVEST : reply.INVALID_HARVEST;
            const auto& settings = player.World.Settings<Settings>();
            const int difficulty = harvest->event().difficulty();
            // Having a room means that RoomOf found the Joined record, so it can be read here
            // without a check.
            if (HasRedeemed(*player.Find<Joined>(request.game_id()))) return reply.ALREADY_REDEEMED;
            if (!ReadyToRedeemRewards(*room, settings, difficulty, player.World.Seconds()))
                return reply.HARVEST_NOT_READY;
            const auto& goal = settings.difficulty_rewards().at(difficulty);
            const auto total = TotalEarnedResources(room->state());
            // The cast cuts off the fraction: 99.9 becomes 99 and doesn't pass for a complete
            // harvest.
            const int percent = int(100 * PercentCompletion(total, goal.target_amount_per_resource()));
            // Takes the highest tier that was reached, in whatever order they are listed: with
            // minimums of 25, 50 and 75, 60 percent earns the 50 tier. Tiers with a minimum of 0
            // are ignored, so a poor result may bring no loot, yet it counts as redeemed.
            const FabledHarvestRewardProto* best = nullptr;
            for (const auto& tier : goal.rewards())
                if (tier.min_percentage() > 0 && tier.min_percentage() <= percent &&
                    (!best || tier.min_percentage() > best->min_percentage()))
                    best = &tier;
            if (best) player.GiveLoot(best->loot_package_id());
            // Each share is the rounded running total less what was given out before. Three
            // players with one resource each get 33, 67 - 33 = 34 and 100 - 67 = 33, where
            // rounding each alone would make 99.
            int earned = 0, told = 0;  // so that all shares make 100
            for (auto& entry : *room->mutable_players()) {
                earned += ResourceTotal(GetEarnedResourcesForPlayer(room->state(), entry.player_id()));
                // The lower bound of 1 avoids dividing by zero when nobody earned anything; all
                // shares are then 0.
                const int share = int(std::lround(100. * earned / std::max(ResourceTotal(total), 1))) - told;
                entry.set_contribution_percentile(share);
                told += share;
            }
            auto& game = player.Change<Joined>(request.game_id());
            game.set_state(percent >= 100 ? game.FULLY_COMPLETE : game.REDEEMED);
            player.Did<Quest::CompleteFabledHarvestObjective>();
            reply.set_percentile(percent);
            *reply.mutable_room() = *room;
            return reply.SUCCESS;
        }),

        // Friends who live here come at once.
        On<Method::INVITE_TO_FABLED_HARVEST>([](Player& player, const auto& request, auto& reply) {
            constexpr int64_t kSoonMs = 2000;
            Harvest* harvest = FindHarvest(player.World, request.game_id());
            FabledHarvestRoomProto* room = RoomOf(player, harvest);
            if (!room) return reply.GAME_NOT_FOUND;
            // All ids are checked before the first invitation goes out, so one unknown id means
            // that nobody is invited.
            for (const std::string& id : request.player_ids())
                if (!player.World.State().accounts().contains(id)) return reply.PLAYER_NOT_FOUND;
            for (const std::string& id : request.player_ids())
                player.World.With(id, [&](Player& guest) { Invite(guest, player.Id, harvest->event()); });
            // Only guests meant for this room who haven't entered it yet are hurried. Taking the
            // smaller time leaves alone those who were due even sooner.
            for (Guest& guest : *harvest->mutable_guests())
                if (guest.room() == room->id() && !FindIn(*room, guest.player()) &&
                    std::ranges::count(request.player_ids(), guest.player()))
                    guest.set_next_ms(std::min(guest.next_ms(), player.World.Now() + kSoonMs));
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
