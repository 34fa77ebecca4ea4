/*
 * Answers the calls by which players deal with each other: friend lists, chat messages and private
 * games. SocialRules hands out a table of handlers, each given the acting player, the request and
 * a reply to fill, and what a handler returns is the result. Chat goes through Say, which stores a
 * message in the world before it pushes a copy to the listeners. Refusals are decided before a
 * handler writes anything of its own.
 */
#include <google/protobuf/any.pb.h>

#include "protocol/chat/ChatActionsCommon.pb.h"
#include "protocol/chat/ChatDownstreamActions.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Corvane::Chat::Protos;
using namespace Inventory;

// Adds to a channel and tells everybody who listens.
void Say(Player& speaker, const std::string& channelId, const std::string& text) {
    auto& channel = speaker.World.Edit(&World::mutable_chat, channelId);
    auto& record = *channel.add_messages();
    // The new message is already counted here, so ids begin at 1 and follow the order in the
    // channel.
    record.set_message_id(channel.messages_size());
    record.set_timestamp_ms(speaker.World.Now());
    auto& message = *record.mutable_chat_message();
    message.set_content(text);
    message.mutable_sender_info()->set_user_id(speaker.Id);
    // Name, level and faction are written into the message itself, so it goes on showing what the
    // speaker was when they spoke.
    auto& about = *message.mutable_sender_info()->mutable_metadata()->mutable_property();
    about["MESSAGE_DISPLAY_NAME"].set_string_value(speaker.Account.player().nickname());
    about["PLAYER_LEVEL"].set_int_value(speaker.Stats().level());
    about["PLAYER_FACTION_COLOR"].set_int_value(speaker.Account.player().faction());

    NotifyChatMessageResponse news;
    news.set_channel_url(channelId);
    *news.mutable_message() = record;
    google::protobuf::Any envelope;
    envelope.PackFrom(news);
    // Speakers get their own words back too if they are among the listeners.
    for (const std::string& listener : channel.listeners())
        speaker.World.Push(listener, int32_t(ChatDownstreamMethod::NOTIFY_CHAT_MESSAGE), envelope);
}

// Whoever sees another player sees this of them; friend lists, invitations and searches name it alike.
template <class Summary>
static void Describe(const Core::ClientPlayerProto& person, Summary& summary) {
    summary.set_player_id(person.player_id());
    summary.set_codename(person.nickname());
    summary.set_team(Faction::FactionColor_Name(person.faction()));
}

Actions SocialRules() {
    static constexpr ActionRow kRows[] = {
        On<SocialAction::LIST_FRIENDS_V2>([](Player& player, const auto&, auto& reply) {
            for (const auto& [key, friendship] : player.World.State().friendships()) {
                // The player's place in the pair, 0 or 1; for somebody who isn't in it the search
                // ends at 2, and the friendship is passed over. That makes 1 - mine the friend:
                // with the players bob and ada and ada asking, mine is 1 and the friend is
                // players(0).
                const int mine =
                    std::ranges::find(friendship.players(), player.Id) - friendship.players().begin();
                if (!friendship.accepted() || mine > 1) continue;
                const std::string& other = friendship.players(1 - mine);
                const auto& person = player.World.State().accounts().at(other).player();
                auto& entry = *reply.add_friend_summary();
                entry.set_player_id(other);
                entry.set_is_calling_app_friend(true);
                entry.mutable_profile()->set_name(person.nickname());
                auto& here = *entry.mutable_calling_game_data();
                Describe(person, here);
                here.set_created_ms(friendship.since_ms());
                // Trades lie in the same order as players, so an accepted friendship needs an
                // entry for both sides before it can be listed.
                here.mutable_shared_data()->set_data_from_me(MessageBytes(friendship.trades(mine)));
                here.mutable_shared_data()->set_data_to_me(MessageBytes(friendship.trades(1 - mine)));
            }
            return reply.SUCCESS;
        }),

        On<ChatAction::POST_PUBLIC_GROUP_MESSAGE>([](Player& player, const auto& request, auto& reply) {
            if (request.message().empty()) return reply.REJECTED;
            Say(player, request.channel_id(), request.message());
            return reply.OK;
        }),

        On<Method::CREATE_PRIVATE_GAME>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::PrivateGamePropertiesProto>();
            // Whole days, rounded down: 23 hours count as 0 and 47 hours as 1.
            const int64_t days = (request.end_time() - request.start_time()) / 86400;
            // Invitations leave a PrivateGameStatusProto too, so they count towards the limit and
            // use up the free first game.
            const auto games = int32_t(player.All<PrivateGameStatusProto>().size());
            if (request.name().empty()) return reply.INVALID_GAME_NAME;
            if (days < rules.min_days()) return reply.TOO_SHORT;
            if (days > rules.max_days()) return reply.TOO_LONG;
            if (games >= rules.max_private_games()) return reply.TOO_MANY_GAMES;
            // The first game is free, a further one costs 50 gold. This comes after the other
            // checks, so that no refusal can follow a payment.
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
            // The creator takes part at once, with a score record here and the status ACCEPTED
            // below; guests get INVITED and no record yet.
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
