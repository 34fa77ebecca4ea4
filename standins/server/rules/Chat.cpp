/*
 * Keeps the chat: public rooms for each place and faction, private groups with members, bookmarks,
 * blocked people and reports. PROXY_CHAT_ACTION unwraps an inner action and runs it through
 * Answer. Both kinds of channel share the chat map of the world's state, and a channel that has
 * members is private. Readers and writers are checked with MayHear or PrivateGroup before Open
 * fetches the channel and fills an empty common room with talk. Say then stores a message, pushes
 * it to the listeners and may wake somebody to answer.
 */
#include <google/protobuf/any.pb.h>
#include <google/protobuf/empty.pb.h>

#include "engine/text/Culture.h"
#include "protocol/chat/ChatActionsCommon.pb.h"
#include "protocol/chat/ChatDownstreamActions.pb.h"
#include "protocol/chat/ChatModerationActions.pb.h"
#include "protocol/chat/ChatProxyActions.pb.h"
#include "protocol/chat/PrivateGroupChatActions.pb.h"
#include "protocol/chat/PublicGroupChatActions.pb.h"
#include "protocol/player/Region.pb.h"
#include "rpc/calls/Chat.h"
#include "standins/server/Actions.h"
#include "standins/server/Company.h"

namespace Orvex::StandIns {

using namespace Corvane::Chat::Protos;

namespace {

template <class List>
void Drop(List& list, const std::string& text) {
    // Removes every equal entry and keeps the order of the others; a text that isn't there changes
    // nothing.
    list.erase(std::remove(list.begin(), list.end(), text), list.end());
}

// A place has a room for everybody, "<place>/0", and one for each faction.
std::string ChannelOf(const std::string& group, int faction) { return group + "/" + std::to_string(faction); }
// Reads just the last character, so "park/2" gives 2 and faction numbers must stay below 10. An
// empty id gives -1, which is no room for everybody.
int FactionOf(const std::string& channel) { return channel.empty() ? -1 : channel.back() - '0'; }
// Cuts at the last slash, so "a/b/2" gives "a/b". An id without a slash comes back whole.
std::string GroupOf(const std::string& channel) { return channel.substr(0, channel.rfind('/')); }

// Appends a message in the speaker's name and returns the stored record. Times have to be passed
// in rising order, because the rate limit for public posts reads the list backwards and stops at
// the first old one.
ChatMessageRecord& Add(Player& speaker, ChatChannel& channel, const std::string& text, int64_t timeMs) {
    auto& record = *channel.add_messages();
    // Each added message registers its own undo, which takes one from the end; a refusal after
    // several additions therefore removes as many as were added.
    speaker.World.OnRefusal([&channel] { channel.mutable_messages()->RemoveLast(); });
    // Taken after the append, so ids start at 1 and are always the index plus one. Query turns ids
    // back into indexes on that ground.
    record.set_message_id(channel.messages_size());
    record.set_timestamp_ms(timeMs);
    auto& message = *record.mutable_chat_message();
    message.set_content(text);
    message.mutable_sender_info()->set_user_id(speaker.Id);
    // Name, level and faction are written into the message as they are now, so later changes to
    // the account don't alter what was said before.
    auto& about = *message.mutable_sender_info()->mutable_metadata()->mutable_property();
    about["MESSAGE_DISPLAY_NAME"].set_string_value(speaker.Account.player().nickname());
    about["PLAYER_LEVEL"].set_int_value(speaker.Stats().level());
    about["PLAYER_FACTION_COLOR"].set_string_value(
        Faction::FactionColor_Name(speaker.Account.player().faction()));
    return record;
}

// Nobody is the first to speak: the people who live here have talked for two days, or since the season began.
ChatChannel& Open(Player& player, const std::string& id) {
    // The subscript creates the channel if there is none yet, so even a first reader leaves an
    // entry in the state.
    ChatChannel& channel = (*player.World.MutableState().mutable_chat())[id];
    // Only a room for everybody with no messages goes on to be filled. Faction rooms are returned
    // as they are, and once there is a message the talk isn't added again.
    if (!channel.messages().empty() || FactionOf(id) != 0) return channel;
    constexpr int kTimes = 3;
    constexpr int64_t kTwoDays = 2 * 86'400'000;
    const auto& talk = player.World.Rules().talk();
    const int64_t now = player.World.Now();
    // The season's start is in seconds, hence the factor. Six hours into a season the talk covers
    // 21,600,000 ms; from the third day on it covers two full days.
    const int64_t length = std::min(kTwoDays, now - player.World.SeasonAfter().start_time() * 1000);
    // Goes through the lines three times at even distances. Ten lines make 30 steps, which over
    // two days lie 5,760,000 ms or 96 minutes apart, the first at the very beginning and the last
    // 96 minutes ago. Without lines the loop doesn't run, so the division by the number of lines
    // is never reached.
    for (int i = 0; i < talk.size() * kTimes; ++i) {
        const Line& line = talk[i % talk.size()];
        // A line is spoken by accounts that have habits and bear the speaker's nickname. If there
        // is no such account, the line is left out and its time stays a gap.
        for (const auto& [who, account] : InOrder(player.World.State().accounts()))
            if (account->has_habits() && account->player().nickname() == line.speaker())
                player.World.With(who, [&](Player& speaker) {
                    Add(speaker, channel, line.text(), now - length + i * length / (talk.size() * kTimes));
                });
    }
    return channel;
}

// Of people whom somebody has blocked, they only see that there was something.
ChatMessageRecord HeardBy(const Account& listener, const ChatMessageRecord& record) {
    // Works on a copy, because the stored record must keep its text for other listeners. Sender,
    // time and id remain, so the numbering has no holes.
    ChatMessageRecord heard = record;
    for (const auto& blocked : listener.blocked())
        if (blocked.blockee() == record.chat_message().sender_info().user_id())
            heard.mutable_chat_message()->clear_content();
    return heard;
}

// Doesn't ask whether the player may hear the channel; callers must do that first. The count
// covers all messages, though only the latest are sent along.
void Describe(Player& player, const std::string& id, ChannelDetails& details) {
    constexpr int kRecent = 20;
    const ChatChannel& channel = Open(player, id);
    details.set_channel_id(id);
    details.set_message_count(channel.messages_size());
    Region::OrvexChatChannelProperties about;
    about.set_faction(Faction::FactionColor(FactionOf(id)));
    details.mutable_data()->set_value(MessageBytes(about));
    // With 50 messages this sends indexes 30 to 49; with 5 the start would be -15 and is raised to
    // 0.
    for (int i = std::max(0, channel.messages_size() - kRecent); i < channel.messages_size(); ++i)
        *details.add_recent_message() = HeardBy(player.Account, channel.messages(i));
}

template <class Request, class Reply>
bool Query(Player& player, const Request& request, Reply& reply) {
    // A channel that the player may not hear gives an empty reply and not a failure. The check
    // comes before Open, so asking doesn't create the channel.
    if (!MayHear(player, request.channel_id())) return true;
    const ChatChannel& channel = Open(player, request.channel_id());
    // Turns a message id into an index: starting at 21 with 20 wanted reads indexes 20 to 39. A
    // start of 0 or less counts as 1.
    const int64_t from = std::max<int64_t>(request.starting_message_id(), 1) - 1;
    // A start beyond the last message leaves this end below it, and the loop doesn't run.
    const int64_t to = std::min<int64_t>(from + request.number_of_messages(), channel.messages_size());
    for (int64_t i = from; i < to; ++i)
        *reply.add_message() = HeardBy(player.Account, channel.messages(int(i)));
    return true;
}

// Lists the given factions' rooms in the caller's order without opening them, so a summary creates
// no channels.
void Summarise(Player& player, const std::string& group, std::span<const int> factions,
               GroupSummary& summary) {
    summary.set_group_id(group);
    Region::ChatMetadataProto about;
    about.set_chat_poi_guid(group);
    // A group whose place isn't in the world still gets its summary, just without an address.
    if (const MapObject* place = player.World.Place(group))
        about.set_chat_poi_address(place->object().static_object().title());
    summary.mutable_data()->set_value(MessageBytes(about));
    for (const int faction : factions) {
        auto& channel = *summary.add_channel_summary();
        channel.set_channel_id(ChannelOf(group, faction));
        Region::OrvexChatChannelProperties properties;
        properties.set_faction(Faction::FactionColor(faction));
        channel.mutable_data()->set_value(MessageBytes(properties));
    }
}

// A private group is one channel.
ChatChannel* PrivateGroup(Player& player, const std::string& id) {
    // Looks in the read-only state first, so that an unknown id doesn't create a channel. Null
    // stands for an unknown id, a channel without members, or a group that the player isn't in;
    // callers can't tell these apart.
    const auto found = player.World.State().chat().find(id);
    if (found == player.World.State().chat().end() || found->second.members().empty() || !MayHear(player, id))
        return nullptr;
    return &player.World.Edit(&World::mutable_chat, id);
}

}  // namespace

// A member list decides alone when there is one, whatever the id ends with. Otherwise the last
// digit does: a player of faction 2 hears "park/0" and "park/2" but not "park/1". A channel not
// yet in the state is judged by its id too.
bool MayHear(const Player& player, const std::string& channel) {
    const auto known = player.World.State().chat().find(channel);
    if (known != player.World.State().chat().end() && !known->second.members().empty())
        return std::ranges::count(known->second.members(), player.Id) > 0;
    const int faction = FactionOf(channel);
    return faction == 0 || faction == player.Account.player().faction();
}

// Adds to a channel and tells everybody who listens. One of those who live here answers a player soon.
void Say(Player& speaker, const std::string& channelId, const std::string& text) {
    // Callers have checked the right to speak. Opening first puts the earlier talk of a fresh room
    // before this message.
    ChatChannel& channel = Open(speaker, channelId);
    const ChatMessageRecord record = Add(speaker, channel, text, speaker.World.Now());
    NotifyChatMessageResponse news;
    news.set_channel_url(channelId);
    // The message is made anew for each listener, since each has blocked different people.
    // Listeners without an account are passed over, and a speaker who listens gets the message as
    // well.
    for (const std::string& listener : channel.listeners()) {
        const auto account = speaker.World.State().accounts().find(listener);
        if (account == speaker.World.State().accounts().end()) continue;
        *news.mutable_message() = HeardBy(account->second, record);
        google::protobuf::Any envelope;
        envelope.PackFrom(news);
        speaker.World.Push(listener, int32_t(ChatDownstreamMethod::NOTIFY_CHAT_MESSAGE), envelope);
    }
    // Speakers with habits wake nobody, so an answer given through here doesn't call for yet
    // another answer.
    if (speaker.Account.has_habits()) return;
    std::vector<std::string> hearers;
    for (const auto& [id, account] : InOrder(speaker.World.State().accounts()))
        if (account->has_habits())
            speaker.World.With(id, [&](Player& person) {
                if (MayHear(person, channelId)) hearers.push_back(person.Id);
            });
    // Draw has to return a number from 0 to one below its argument, as it is used as an index. If
    // nobody who lives here may hear the channel, nobody is woken.
    if (!hearers.empty()) speaker.World.Wake(hearers[size_t(speaker.World.Draw(int(hearers.size())))], 3);
}

Actions ChatRules() {
    static constexpr ActionRow kRows[] = {
        On<ChatAction::PROXY_CHAT_ACTION>([](Player& player, const auto& request, auto& reply) {
            const auto action = ChatAction(request.action());
            // Refuses to unwrap itself, which would allow nesting without end, and any action that
            // has no row.
            if (action == ChatAction::PROXY_CHAT_ACTION || !FindAction(action)) return reply.ACTION_NOT_FOUND;
            auto payload = Answer(player, action, request.payload());
            if (!payload) return reply.INVALID_PAYLOAD;
            reply.set_payload(std::move(*payload));
            return reply.COMPLETED;
        }),
        On<ChatAction::LIST_PUBLIC_GROUP_DETAILS>([](Player& player, const auto& request, auto& reply) {
            for (const std::string& group : request.group_id()) {
                auto& details = *reply.add_chat_group_details();
                details.set_group_id(group);
                // Tries the common room and three factions; MayHear leaves a player of faction 2
                // with the rooms 0 and 2.
                for (int faction = 0; faction <= 3; ++faction) {
                    const std::string id = ChannelOf(group, faction);
                    if (!MayHear(player, id)) continue;
                    Describe(player, id, *details.add_channel_details());
                    // The listener list is what Say goes through and what LIST_RECENT_CHAT_GROUP
                    // reads, so subscribing has an effect on both.
                    if (request.should_subscribe_downstream())
                        AddOnce(*Open(player, id).mutable_listeners(), player.Id);
                }
            }
            return true;
        }),
        On<ChatAction::QUERY_PUBLIC_GROUP_MESSAGE>(
            [](Player& player, const auto& request, auto& reply) { return Query(player, request, reply); }),
        On<ChatAction::POST_PUBLIC_GROUP_MESSAGE>([](Player& player, const auto& request, auto& reply) {
            constexpr size_t kMostLetters = 500;
            constexpr int kMostLately = 5, kLatelyMs = 10'000;
            // All of this is checked before the channel is opened, so a rejected post doesn't
            // create one.
            if (Engine::Trimmed(request.message()).empty() ||
                Engine::CountLetters(request.message()) > kMostLetters ||
                !MayHear(player, request.channel_id()))
                return reply.REJECTED;
            // Walks back from the newest message and stops at the first that is 10 seconds old,
            // counting the player's own. With four of them a fifth still passes; with five the
            // next is refused.
            const auto& messages = Open(player, request.channel_id()).messages();
            int lately = 0;
            for (int i = messages.size();
                 i-- > 0 && messages[i].timestamp_ms() > player.World.Now() - kLatelyMs;)
                lately += messages[i].chat_message().sender_info().user_id() == player.Id;
            if (lately >= kMostLately) return reply.RATE_LIMITED;
            Say(player, request.channel_id(), request.message());
            return reply.OK;
        }),

        // Where they listen or have spoken.
        On<ChatAction::LIST_RECENT_CHAT_GROUP>([](Player& player, const auto&, auto& reply) {
            // Being on the listener list isn't enough: MayHear is asked again, so a faction's room
            // shows only to that faction. Each channel makes a summary of its own, even when two
            // belong to one place.
            for (const auto& [id, channel] : InOrder(player.World.State().chat()))
                if (channel->members().empty() && std::ranges::count(channel->listeners(), player.Id) &&
                    MayHear(player, id)) {
                    const int faction[] = {FactionOf(id)};
                    Summarise(player, GroupOf(id), faction, *reply.add_group_summary());
                }
            return true;
        }),
        On<ChatAction::LIST_BOOKMARKED_CHAT_GROUP>([](Player& player, const auto&, auto& reply) {
            // These are the two rooms that MayHear grants at any place, so no further check is
            // needed.
            const int factions[] = {player.Account.player().faction(), 0};
            for (const std::string& group : player.Account.chat_bookmarks())
                Summarise(player, group, factions, *reply.add_group_summary());
            return true;
        }),
        On<ChatAction::ADD_BOOKMARKED_CHAT_GROUP>([](Player& player, const auto& request, auto&) {
            for (const std::string& group : request.group_id())
                AddOnce(player.Edit(&Account::mutable_chat_bookmarks), group);
            return true;
        }),
        On<ChatAction::REMOVE_BOOKMARKED_CHAT_GROUP>([](Player& player, const auto& request, auto&) {
            for (const std::string& group : request.group_id())
                Drop(player.Edit(&Account::mutable_chat_bookmarks), group);
            return true;
        }),

        On<ChatAction::BLOCK_PLAYER>([](Player& player, const auto& request, auto&) {
            auto& blocked = player.Edit(&Account::mutable_blocked);
            // Blocking somebody twice succeeds and keeps the first entry with its time and
            // metadata.
            for (const auto& entry : blocked)
                if (entry.blockee() == request.blockee_id()) return true;
            auto& entry = *blocked.Add();
            entry.set_blockee(request.blockee_id());
            entry.set_blocked_since_timestamp_ms(player.World.Now());
            *entry.mutable_metadata() = request.metadata();
            return true;
        }),
        On<ChatAction::UNBLOCK_PLAYER>([](Player& player, const auto& request, auto&) {
            auto& blocked = player.Edit(&Account::mutable_blocked);
            // Runs backwards so that a deletion doesn't shift entries still to be looked at.
            for (int i = blocked.size(); i-- > 0;)
                if (blocked[i].blockee() == request.blockee_id()) blocked.DeleteSubrange(i, 1);
            return true;
        }),
        On<ChatAction::GET_BLOCK_LIST>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_block_list() = player.Account.blocked();
            return true;
        }),
        On<ChatAction::FLAG_CHAT_MESSAGE>([](Player& player, const auto& request, auto&) {
            if (!MayHear(player, request.channel_url())) return false;
            *player.World.Edit(&World::mutable_chat, request.channel_url()).add_reports() = request;
            return true;
        }),

        On<ChatAction::LIST_PRIVATE_CHAT_GROUP>([](Player& player, const auto&, auto& reply) {
            // Public channels have no members and drop out by the count. The group's id is also
            // the id of its one channel.
            for (const auto& [id, channel] : InOrder(player.World.State().chat()))
                if (std::ranges::count(channel->members(), player.Id)) {
                    auto& summary = *reply.add_group_data();
                    summary.set_group_id(id);
                    summary.add_channel_summary()->set_channel_id(id);
                }
            return true;
        }),
        On<ChatAction::LIST_PRIVATE_CHAT_GROUP_DETAILS>([](Player& player, const auto& request, auto& reply) {
            // Groups that PrivateGroup doesn't grant are passed over without an error, so the
            // reply can hold fewer than were asked for.
            for (const std::string& id : request.group_id())
                if (ChatChannel* group = PrivateGroup(player, id)) {
                    auto& details = *reply.add_chat_group_details();
                    details.set_group_id(id);
                    *details.mutable_member_id() = group->members();
                    Describe(player, id, *details.add_channel_details());
                    if (request.should_subscribe_downstream())
                        AddOnce(*group->mutable_listeners(), player.Id);
                }
            return true;
        }),
        On<ChatAction::QUERY_PRIVATE_GROUP_MESSAGE>(
            [](Player& player, const auto& request, auto& reply) { return Query(player, request, reply); }),
        On<ChatAction::POST_PRIVATE_GROUP_MESSAGE>([](Player& player, const auto& request, auto&) {
            if (!PrivateGroup(player, request.channel_id())) return false;
            Say(player, request.channel_id(), request.message());
            return true;
        }),
        On<ChatAction::ADD_PRIVATE_GROUP_MEMBER>([](Player& player, const auto& request, auto& reply) {
            // Any member may add others. Without a group the status is set, the loop adds nobody,
            // and the action still returns true with that status in its reply.
            ChatChannel* group = PrivateGroup(player, request.group_id());
            if (!group) reply.set_status(ChatErrorCode::CHAT_RESOURCE_NOT_FOUND);
            for (const std::string& id : request.user_id())
                if (group) AddOnce(*group->mutable_members(), id);
            return true;
        }),
        On<ChatAction::REMOVE_PRIVATE_GROUP_MEMBER>([](Player& player, const auto& request, auto& reply) {
            // Follows the same path as adding; members can remove others or themselves.
            ChatChannel* group = PrivateGroup(player, request.group_id());
            if (!group) reply.set_status(ChatErrorCode::CHAT_RESOURCE_NOT_FOUND);
            for (const std::string& id : request.user_id())
                if (group) Drop(*group->mutable_members(), id);
            return true;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
