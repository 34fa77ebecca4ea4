#include "protocol/quests/EventRpc.pb.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Inventory;

Actions PrivateGameRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::CREATE_PRIVATE_GAME>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::PrivateGamePropertiesProto>();
            const int64_t days = (request.end_time() - request.start_time()) / 86400;
            const auto games = int32_t(player.All<PrivateGameStatusProto>().size());
            if (request.name().empty()) return reply.INVALID_GAME_NAME;
            if (days < rules.min_days()) return reply.TOO_SHORT;
            if (days > rules.max_days()) return reply.TOO_LONG;
            if (games >= rules.max_private_games()) return reply.TOO_MANY_GAMES;
            if (games && !player.Pay(Resource::GOLD, 50)) return reply.NOT_ENOUGH_GOLD;
            const std::string id = player.World.NewId();
            auto& game = player.World.Edit(&World::mutable_private_games, id);
            game.set_name(request.name());
            game.set_start_time(request.start_time());
            game.set_end_time(request.end_time());
            game.set_max_players(request.max_players());
            game.set_id(id);
            game.set_code("PLAY" + id);
            game.set_created_by(player.Id);
            game.add_sorted_player_records()->set_player_id(player.Id);
            *game.mutable_invited_players() = request.player_ids();
            player.Change<PrivateGameStatusProto>(id).set_status(Event::ACCEPTED);
            for (const std::string& friendId : request.player_ids())
                player.World.With(friendId, [&](Player& other) {
                    other.Change<PrivateGameStatusProto>(id).set_status(Event::INVITED);
                });
            *reply.mutable_private_game() = game;
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
