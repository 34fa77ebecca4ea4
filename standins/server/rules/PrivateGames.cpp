/*
 * Runs private games from creation through invitation, joining and leaving to the final reward. A
 * game lives in the world's private_games map under its id, and those invited or joined hold a
 * PrivateGameStatusProto under the same id, so Enter, Invite and Leave change both sides together.
 * The handlers test a request first, and the order of the tests decides which refusal is reported;
 * Admit comes last because it may take gold. Times are in seconds, and a game is over as soon as
 * World.Seconds() reaches its end_time.
 */
#include "engine/text/Culture.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "social/games/PrivateGameRules.h"
#include "standins/server/Actions.h"
#include "standins/server/Company.h"

namespace Orvex::StandIns {

using namespace Inventory;
using Event::PrivateGameClientProto;

namespace {

constexpr int kCodeLength = 8;

// Points at the map's own entry, or is null for an unknown id. The pointer is dead once Leave has
// erased that game.
const PrivateGameClientProto* Find(const GameWorld& world, const std::string& id) {
    const auto found = world.State().private_games().find(id);
    return found == world.State().private_games().end() ? nullptr : &found->second;
}
// Walks through all the games, as the map is keyed by id and not by code. An empty code matches
// nothing, even a game that has no code.
const PrivateGameClientProto* FindByCode(const GameWorld& world, const std::string& code) {
    for (const auto& [id, game] : world.State().private_games())
        if (!code.empty() && game.code() == code) return &game;
    return nullptr;
}
// Pending and running games that the player is in.
int GamesOf(const Player& player) {
    // A mere invitation doesn't count, nor does a game that has ended, whether or not its reward
    // was collected. A status whose game is gone is passed over.
    return int(std::ranges::count_if(player.All<PrivateGameStatusProto>(), [&](const auto* status) {
        const auto* game = Find(player.World, status->private_game_id());
        return status->status() == Event::ACCEPTED && game && game->end_time() > player.World.Seconds();
    }));
}

// The first one is free. `Results` names the refusals.
template <class Results>
int Admit(Player& player) {
    const auto& rules = player.World.Settings<Gmt::PrivateGamePropertiesProto>();
    const int games = GamesOf(player);
    if (games >= rules.max_private_games()) return Results::TOO_MANY_GAMES;
    // With no games `||` stops before Pay, so nothing is charged. With a limit of 3 and two games
    // running, Pay is asked for cost_to_join; with three, the line above has already refused and
    // no gold is touched.
    return !games || player.Pay(Resource::GOLD, rules.cost_to_join()) ? Results::SUCCESS
                                                                      : Results::NOT_ENOUGH_GOLD;
}

// Checks nothing itself: callers settle capacity and price beforehand. The record is appended
// without looking for an older one, so call it once for a player and game. The name stays in
// invited_players, which is why Shown and Leave have to cope with people who are on both lists.
void Enter(Player& player, const std::string& id) {
    auto& game = player.World.Edit(&World::mutable_private_games, id);
    AddOnce(*game.mutable_joined_players(), player.Id);
    auto& record = *game.add_sorted_player_records();
    record.set_player_id(player.Id);
    record.set_private_game_id(id);
    auto& status = player.Change<PrivateGameStatusProto>(id);
    status.set_joined(true);
    status.set_status(Event::ACCEPTED);
}

// The status written for the guest is what later lets JOIN_PRIVATE_GAME accept a bare id and
// GET_PRIVATE_GAME_DETAILS show the game.
void Invite(GameWorld& world, const std::string& id, const std::string& guest) {
    AddOnce(*world.Edit(&World::mutable_private_games, id).mutable_invited_players(), guest);
    world.With(guest,
               [&](Player& other) { other.Change<PrivateGameStatusProto>(id).set_status(Event::INVITED); });
    world.Wake(guest, 5);
}

// Before it begins, those who haven't answered yet stand among the players.
PrivateGameClientProto Shown(const GameWorld& world, PrivateGameClientProto game) {
    // `game` is a copy, so the added records reach only the caller and are never stored. PlaceOf
    // keeps out guests who already have a record: two joined players and three guests, one of whom
    // has joined, make four records, not five.
    if (game.start_time() > world.Seconds())
        for (const std::string& id : game.invited_players())
            if (PlaceOf(game, id) < 0) game.add_sorted_player_records()->set_player_id(id);
    return game;
}

// A game without anybody left is gone.
void Leave(Player& player, const std::string& id) {
    // Works for a guest who never joined as well, so leaving is also the way to decline.
    player.Remove<PrivateGameStatusProto>(id);
    auto& game = player.World.Edit(&World::mutable_private_games, id);
    // Does nothing if the id isn't in the list, so both lists can be treated alike.
    const auto drop = [&](auto& ids) {
        ids.erase(std::remove(ids.begin(), ids.end(), player.Id), ids.end());
    };
    drop(*game.mutable_invited_players());
    drop(*game.mutable_joined_players());
    auto& records = *game.mutable_sorted_player_records();
    records.erase(std::remove_if(records.begin(), records.end(),
                                 [&](const auto& record) { return record.player_id() == player.Id; }),
                  records.end());
    // Only joined players keep a game alive. If one player has joined and two guests are still
    // undecided, that player's leaving empties the list, both guests lose their status and the
    // game is erased.
    if (!game.joined_players().empty()) return;
    const auto guests = game.invited_players();
    for (const std::string& guest : guests)
        player.World.With(guest, [&](Player& other) { other.Remove<PrivateGameStatusProto>(id); });
    // Comes last, because `game` refers to this very entry.
    player.World.MutableState().mutable_private_games()->erase(id);
}

}  // namespace

// Accepts the first invitation whose game hasn't ended and tells whether there was one. It goes
// straight to Enter without Admit, so no gold is taken here.
bool JoinPrivateGame(Player& player) {
    for (const auto* status : player.All<PrivateGameStatusProto>()) {
        const auto* game = Find(player.World, status->private_game_id());
        if (status->status() != Event::INVITED || !game || game->end_time() <= player.World.Seconds())
            continue;
        // Enter changes the statuses that this loop walks through, so the loop has to end here.
        Enter(player, game->id());
        return true;
    }
    return false;
}

Actions PrivateGameRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::CREATE_PRIVATE_GAME>([](Player& player, const auto& request, auto& reply) {
            constexpr int64_t kDay = 86400;
            constexpr size_t kLongestName = 60;
            const auto& rules = player.World.Settings<Gmt::PrivateGamePropertiesProto>();
            const int64_t seconds = request.end_time() - request.start_time();
            const int64_t seasonEnd = player.World.SeasonAfter().end_time();
            if (request.name().empty() || Engine::CountLetters(request.name()) > kLongestName)
                return int(reply.INVALID_GAME_NAME);
            // A start up to one day back is accepted: at 1000000 seconds, 913600 still passes and
            // 913599 doesn't.
            if (request.start_time() < player.World.Seconds() - kDay) return int(reply.INVALID_START_TIME);
            // The end must lie ahead and keep its distance from the season's end. With a threshold
            // of 3 days it may come no later than 259200 seconds before that.
            if (request.end_time() <= player.World.Seconds() ||
                request.end_time() > seasonEnd - rules.max_day_threshold() * kDay)
                return int(reply.INVALID_END_TIME);
            // The minimum is compared in seconds, so a single missing second is too short. The
            // maximum below is compared in whole days, rounded down: with 14 allowed, 14 days and
            // 23 hours pass and 15 days don't.
            if (seconds < rules.min_days() * kDay) return int(reply.TOO_SHORT);
            if (seconds / kDay > rules.max_days()) return int(reply.TOO_LONG);
            if (request.max_players() < rules.min_players()) return int(reply.NOT_ENOUGH_PLAYERS);
            if (request.max_players() > rules.max_players()) return int(reply.TOO_MANY_PLAYERS);
            // The creator takes a place too, so a game for four has room for three guests.
            if (request.player_ids_size() >= request.max_players()) return int(reply.TOO_MANY_NAMES);
            for (const std::string& id : request.player_ids())
                if (!AreFriends(player, id)) return int(reply.FORBIDDEN);
            using Reply = std::decay_t<decltype(reply)>;
            // Nothing below refuses any more, so gold is spent only on a game that comes to be.
            // Admit returns an int, and a lambda needs one return type, hence the casts around the
            // other results.
            if (const int result = Admit<Reply>(player); result != reply.SUCCESS) return result;

            const std::string id = player.World.NewId();
            std::string code;
            // Draws again while another game has the same code, since FindByCode returns just one
            // game. The code is text, so leading zeros count.
            do {
                code.clear();
                for (int i = 0; i < kCodeLength; ++i) code += char('0' + player.World.Draw(10));
            } while (FindByCode(player.World, code));
            auto& game = player.World.Edit(&World::mutable_private_games, id);
            game.set_id(id);
            game.set_code(code);
            game.set_name(request.name());
            game.set_start_time(request.start_time());
            game.set_end_time(request.end_time());
            game.set_max_players(request.max_players());
            game.set_created_by(player.Id);
            Enter(player, id);
            for (const std::string& guest : request.player_ids()) Invite(player.World, id, guest);
            *reply.mutable_private_game() = Shown(player.World, *Find(player.World, id));
            return int(reply.SUCCESS);
        }),
        On<Method::INVITE_TO_PRIVATE_GAME>([](Player& player, const auto& request, auto& reply) {
            const auto* game = Find(player.World, request.private_game_id());
            if (!game || game->end_time() <= player.World.Seconds()) return reply.GAME_NOT_FOUND;
            if (game->created_by() != player.Id) return reply.NOT_CREATOR;
            for (const std::string& guest : request.player_ids()) {
                if (!AreFriends(player, guest)) return reply.FORBIDDEN;
                // Both tests are needed: somebody who joined by code has a record but was never on
                // the guest list.
                if (PlaceOf(*game, guest) >= 0 || std::ranges::count(game->invited_players(), guest))
                    return reply.ALREADY_INVITED;
                // Until the start, undecided guests take up places: with two joined, two undecided
                // and a limit of four, nobody else can be invited. Afterwards only real records
                // count.
                if (Shown(player.World, *game).sorted_player_records_size() >= game->max_players())
                    return reply.TOO_MANY_PLAYERS;
                Invite(player.World, game->id(), guest);
            }
            *reply.mutable_private_game() = Shown(player.World, *game);
            return reply.SUCCESS;
        }),
        On<Method::JOIN_PRIVATE_GAME>([](Player& player, const auto& request, auto& reply) {
            // If the request has a code, its id is ignored.
            const auto* game = request.has_private_game_code()
                                   ? FindByCode(player.World, request.private_game_code())
                                   : Find(player.World, request.private_game_id());
            if (!game) return int(reply.GAME_NOT_FOUND);
            if (PlaceOf(*game, player.Id) >= 0) return int(reply.ALREADY_JOINED);
            // Knowing the code stands in for an invitation; with the bare id the player must
            // already hold a status.
            if (!request.has_private_game_code() && !player.Find<PrivateGameStatusProto>(game->id()))
                return int(reply.NOT_INVITED);
            if (game->end_time() <= player.World.Seconds()) return int(reply.GAME_EXPIRED);
            // Undecided guests aren't counted here, so the places go to those who come first.
            if (game->joined_players_size() >= game->max_players()) return int(reply.TOO_MANY_PLAYERS);
            using Reply = std::decay_t<decltype(reply)>;
            const int result = Admit<Reply>(player);
            if (result == reply.SUCCESS) Enter(player, game->id());
            return result;
        }),
        On<Method::LEAVE_PRIVATE_GAME>([](Player& player, const auto& request, auto& reply) {
            if (!Find(player.World, request.private_game_id())) return reply.GAME_NOT_FOUND;
            if (!player.Find<PrivateGameStatusProto>(request.private_game_id())) return reply.NOT_IN_GAME;
            Leave(player, request.private_game_id());
            return reply.SUCCESS;
        }),
        // Only the player's own: a game tells its code.
        On<Method::GET_PRIVATE_GAME_DETAILS>([](Player& player, const auto& request, auto& reply) {
            // Ids that are unknown or not the player's are left out without an error, so the reply
            // can be shorter than the request.
            for (const std::string& id : request.private_game_ids())
                if (const auto* game = Find(player.World, id);
                    game && player.Find<PrivateGameStatusProto>(id))
                    *reply.add_games() = Shown(player.World, *game);
            return reply.SUCCESS;
        }),
        On<Method::COLLECT_PRIVATE_GAME_REWARD>([](Player& player, const auto& request, auto& reply) {
            const auto* game = Find(player.World, request.private_game_id());
            if (!game) return reply.GAME_NOT_FOUND;
            // The index into the sorted records is also the rank, and 0 is the winner.
            const int place = PlaceOf(*game, player.Id);
            if (place < 0) return reply.NOT_A_PARTICIPANT;
            if (game->end_time() > player.World.Seconds()) return reply.TOO_SOON;
            // The mark sits in the game's record and is set before the loot is given, so a second
            // request ends here.
            if (game->sorted_player_records(place).reward_claimed()) return reply.ALREADY_COLLECTED;
            player.World.Edit(&World::mutable_private_games, game->id())
                .mutable_sorted_player_records(place)
                ->set_reward_claimed(true);
            player.Change<PrivateGameStatusProto>(game->id()).set_status(Event::COMPLETED);
            player.GiveLoot(place == 0 ? "private-game-won" : "private-game-played");
            if (place == 0) player.Did<Quest::WinPrivateGamesObjective>();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
