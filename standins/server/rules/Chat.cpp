#include <google/protobuf/any.pb.h>

#include "protocol/chat/ChatActionsCommon.pb.h"
#include "protocol/chat/ChatDownstreamActions.pb.h"
#include "rpc/calls/Chat.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Corvane::Chat::Protos;

// Adds to a channel and tells everybody who listens.
void Say(Player& speaker, const std::string& channelId, const std::string& text) {
    auto& channel = speaker.World.Edit(&World::mutable_chat, channelId);
    auto& record = *channel.add_messages();
    record.set_message_id(channel.messages_size());
    record.set_timestamp_ms(speaker.World.Now());
    auto& message = *record.mutable_chat_message();
    message.set_content(text);
    message.mutable_sender_info()->set_user_id(speaker.Id);
    auto& about = *message.mutable_sender_info()->mutable_metadata()->mutable_property();
    about["MESSAGE_DISPLAY_NAME"].set_string_value(speaker.Account.player().nickname());
    about["PLAYER_LEVEL"].set_int_value(speaker.Stats().level());
    about["PLAYER_FACTION_COLOR"].set_int_value(speaker.Account.player().faction());

    NotifyChatMessageResponse news;
    news.set_channel_url(channelId);
    *news.mutable_message() = record;
    google::protobuf::Any envelope;
    envelope.PackFrom(news);
    for (const std::string& listener : channel.listeners())
        speaker.World.Push(listener, int32_t(ChatDownstreamMethod::NOTIFY_CHAT_MESSAGE), envelope);
}

Actions ChatRules() {
    static constexpr ActionRow kRows[] = {
        On<ChatAction::POST_PUBLIC_GROUP_MESSAGE>([](Player& player, const auto& request, auto& reply) {
            if (request.message().empty()) return reply.REJECTED;
            Say(player, request.channel_id(), request.message());
            return reply.OK;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
