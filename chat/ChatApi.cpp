/*
 * Keeps the rooms around the player and brings what is said there into each room's log. Lines from
 * a push, a query or a page of the past are turned into ChatLine by Read, which settles what is
 * hidden, and then go through Take, which adds them, fires ChatRoomChanged and recounts the news.
 * Exchange turns the service's errors into names, and Refresh and Post compare these as text. A
 * room learns its channel in Update, so that has to come before paging, posting or reporting in
 * it, and before a push can be matched to it. Rooms are shared pointers because a coroutine may
 * still hold one after Refresh has replaced the list.
 */
#include "chat/ChatApi.h"

#include <google/protobuf/any.pb.h>
#include <google/protobuf/empty.pb.h>

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "engine/text/Format.h"
#include "platform/plugin/ActionManager.h"
#include "platform/plugin/DeviceManager.h"
#include "protocol/chat/ChatDownstreamActions.pb.h"
#include "protocol/chat/ChatModerationActions.pb.h"
#include "protocol/chat/ChatProxyActions.pb.h"
#include "protocol/chat/PrivateGroupChatActions.pb.h"
#include "protocol/chat/PublicGroupChatActions.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Region.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "runtime/Epoch.h"
#include "services/RegionMapApi.h"
#include "services/player/PlayerApi.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

using namespace Corvane::Chat::Protos;

namespace {

// Block writes these same keys that Read looks up, so a blocked person can be shown by name from
// the block list alone.
constexpr const char *kName = "MESSAGE_DISPLAY_NAME", *kLevel = "PLAYER_LEVEL",
                     *kFaction = "PLAYER_FACTION_COLOR";

// A value may be stored as text or as a number: with no text, the number is written out, so 38
// gives "38". The fallback is used just when the key is absent, not when its value is empty.
std::string Lookup(const Metadata& about, const char* key, std::string otherwise) {
    const auto found = about.property().find(key);
    if (found == about.property().end()) return otherwise;
    const std::string& text = found->second.string_value();
    return text.empty() ? std::to_string(found->second.int_value()) : text;
}

// By name or number.
Faction::FactionColor ReadFaction(const std::string& text) {
    // Text that is neither a known name nor a valid number leaves this at the enum's zero value.
    // "2" is no name, so it is tried as a number and taken if the enum has a 2.
    Faction::FactionColor faction{};
    if (Faction::FactionColor_Parse(text, &faction)) return faction;
    const auto number = ParseInteger(text);
    return number && Faction::FactionColor_IsValid(int(*number)) ? Faction::FactionColor(*number) : faction;
}
// Channel data that can't be parsed counts as UNSET_FACTION, which is also how Refresh marks the
// room that is open to everybody.
Faction::FactionColor FactionOf(const google::protobuf::Any& data) {
    const auto about = ParseMessage<Region::OrvexChatChannelProperties>(data.value());
    return about ? about->faction() : Faction::UNSET_FACTION;
}

// Everything that another player wrote or chose enters here.
ChatPerson Read(const std::string& id, const Metadata& about) {
    // Without a display name the id stands in for it, while a missing level stays empty.
    return {id, Lookup(about, kName, id), Lookup(about, kLevel, ""),
            ReadFaction(Lookup(about, kFaction, ""))};
}
std::vector<ChatLine> Read(const google::protobuf::RepeatedPtrField<ChatMessageRecord>& records,
                           const PlayerApi& player) {
    // The season starts in seconds and records are stamped in milliseconds. A start of 1700000000
    // becomes 1700000000000, and a record of 1699999999999 is over.
    const int64_t seasonMs = player.CurrentSeason->current_season().start_time() * 1000;
    std::vector<ChatLine> lines;
    for (const ChatMessageRecord& record : records) {
        // Real ids start at 1; zero in seen, left and newest means that nothing is known yet.
        if (record.message_id() < 1) continue;
        const auto& said = record.chat_message();
        ChatLine& line = lines.emplace_back();
        line.id = record.message_id();
        line.time = DateTime{std::chrono::milliseconds(record.timestamp_ms())}.ToLocal();
        line.sender = Read(said.sender_info().user_id(), said.sender_info().metadata());
        // HasArrived trims the player's own text in the same way before comparing, so both must
        // change together.
        line.text = Trimmed(said.content());
        line.isOver = record.timestamp_ms() < seasonMs;
        // Hidden lines are still handed to the log, because their ids count towards newest and
        // NewsAfter has to subtract them again.
        line.isHidden = line.text.empty() || line.isOver;
    }
    return lines;
}

}  // namespace

void ChatApi::OnCreate() {
    using google::protobuf::Any;
    // A push names just its channel, so it reaches a room only once Update has stored that
    // channel. If Take reports a gap before the pushed line, Update is started to fill it and is
    // not awaited here.
    const auto hear = [this](const Corvane::Platform::Mimeo::DownstreamActions<Any>& pushed) {
        for (const auto& action : pushed) {
            const auto news = ParseMessage<NotifyChatMessageResponse>(action.Action.value());
            if (!news || !news->has_message()) continue;
            // Read takes a repeated field, so the single message is wrapped in one.
            google::protobuf::RepeatedPtrField<ChatMessageRecord> one;
            *one.Add() = news->message();
            for (const auto& room : std::vector(_rooms))
                if (room->channel == news->channel_url() && Take(*room, Read(one, *_playerApi))) Update(room);
        }
    };
    _actions->ListenTo<Any>(int32_t(ChatDownstreamMethod::NOTIFY_CHAT_MESSAGE), *this, hear);
}

// Two layers can fail: the outer call, and the proxied action inside an outer call that went well.
// A Failure gets true as its second argument where the outcome is unknown, that is when the outer
// call failed or the proxy status is UNSET or TIMEOUT_ERROR. A definite refusal carries the bare
// name of its error code instead.
Task<Answer<std::string>> ChatApi::Exchange(uint32_t action, std::string request, bool unbatched) {
    const auto wrap = [&](auto& envelope) {
        envelope.set_action(action);
        envelope.set_payload(std::move(request));
    };
    const ProcessActionParams params{.RetryDelayMs = 1000, .TimeoutMs = 10000, .Unbatched = unbatched};
    const auto answer = co_await Call<ChatAction::PROXY_CHAT_ACTION>(wrap, params);
    if (!answer.Result())
        co_return Failure{"Request failed: " + EnumText(answer.Status()) + ". Action id: PROXY_CHAT_ACTION",
                          true};
    switch (answer->status()) {
        case ChatProxyResponseProto::COMPLETED:
            co_return answer->payload();
        case ChatProxyResponseProto::COMPLETED_WITH_ERROR:
            Log::Write(Log::Level::Info, "Chat action completed with error: " + answer->error_message(),
                       "chat");
            // An error code of OK counts as success. The empty payload parses as a message with
            // its fields at their defaults.
            if (answer->error_code() == ChatErrorCode::OK) co_return std::string();
            co_return Failure{ChatErrorCode::Code_Name(answer->error_code())};
        // Being denied access is given the same name as a ban, so Refresh puts it into the
        // standing and Post answers Suspended.
        case ChatProxyResponseProto::ACCESS_DENIED:
            co_return Failure{ChatErrorCode::Code_Name(ChatErrorCode::PLAYER_BANNED)};
        default:
            Log::Write(Log::Level::Error,
                       Format("{0} action failed with error {1}", action, answer->status()), "chat");
            co_return Failure{"SendProxyRequest failed: " + EnumText(answer->status()),
                              answer->status() == answer->UNSET || answer->status() == answer->TIMEOUT_ERROR};
    }
}

// --- Rooms

Task<bool> ChatApi::Refresh() {
    constexpr int kRadiusM = 1000;
    const auto here = _device->CurrentLocation();
    const LatLng place{here.LatitudeDeg, here.LongitudeDeg};
    const auto nearby = co_await _regions->GetNearbyRegions(place, kRadiusM);
    const auto recent = co_await Send<ChatAction::LIST_RECENT_CHAT_GROUP>();
    const auto marked = co_await Send<ChatAction::LIST_BOOKMARKED_CHAT_GROUP>();

    // The new list is built aside after the last await, and _rooms keeps the old one meanwhile,
    // because add looks up known rooms there.
    std::vector<std::shared_ptr<ChatRoom>> rooms;
    const auto add = [&](const std::string& group, Faction::FactionColor faction, const std::string& address,
                         const std::string& photo, bool isNear) {
        // A room is identified by place and faction together, so one place can have several rooms.
        const auto isSame = [&](const auto& room) {
            return room->group == group && room->faction == faction;
        };
        // The first to add a room wins. Nearby places come first, so a recent or bookmarked entry
        // for the same room can't reset isNear. This also drops the second room of a place when
        // the player's own faction is still UNSET_FACTION.
        if (group.empty() || std::ranges::any_of(rooms, isSame)) return;
        // A known room keeps its object, and with it the log, the channel and the marks of what
        // was read; only the descriptive fields below are overwritten.
        const auto known = std::ranges::find_if(_rooms, isSame);
        auto& room = rooms.emplace_back(known == _rooms.end() ? std::make_shared<ChatRoom>() : *known);
        room->group = group;
        room->faction = faction;
        room->address = address;
        room->photo = photo;
        room->isNear = isNear;
    };
    const auto addAll = [&](const auto& summaries) {
        for (const GroupSummary& summary : summaries) {
            const auto about = ParseMessage<Region::ChatMetadataProto>(summary.data().value());
            for (const ChannelSummary& channel : summary.channel_summary())
                add(summary.group_id(), FactionOf(channel.data()), about ? about->chat_poi_address() : "",
                    about ? about->chat_poi_image_url() : "", false);
        }
    };
    if (nearby.Success())
        for (const auto& region : nearby->region())
            for (const auto faction : {_playerApi->PlayerFaction(), Faction::UNSET_FACTION})
                add(region.chat_poi_guid(), faction, region.chat_poi_name(), region.chat_poi_image_url(),
                    true);
    else  // those that are known remain
        for (const auto& room : _rooms)
            add(room->group, room->faction, room->address, room->photo, room->isNear);
    if (recent) addAll(recent->group_summary());
    if (marked) addAll(marked->group_summary());
    // When the bookmarks could not be fetched, each room keeps the mark it had.
    for (const auto& room : rooms)
        if (marked)
            room->isBookmarked =
                std::ranges::count(marked->group_summary(), room->group, &GroupSummary::group_id);
    // Rooms that no source named drop out of the list here, but whoever still holds one keeps it
    // alive.
    _rooms = std::move(rooms);
    // Only a refusal that names the player's state is kept. "PLAYER_SUSPENDED" stays, while
    // success or "Request failed: ..." clears the standing.
    _standing = !recent && recent.Error().starts_with("PLAYER_") ? recent.Error() : "";
    co_return nearby.Success();
}

Task<> ChatApi::SetBookmark(std::shared_ptr<ChatRoom> room, bool isBookmarked) {
    const auto name = [&](auto& request) { request.add_group_id(room->group); };
    const auto add = [&] { return Send<ChatAction::ADD_BOOKMARKED_CHAT_GROUP>(name); };
    const auto remove = [&] { return Send<ChatAction::REMOVE_BOOKMARKED_CHAT_GROUP>(name); };
    bool isDone;
    if (isBookmarked)
        isDone = bool(co_await UntilAnswered(*this, add));
    else
        isDone = bool(co_await UntilAnswered(*this, remove));
    // A bookmark belongs to the place, so its rooms for other factions are changed as well.
    // Without an answer nothing changes.
    for (const auto& other : _rooms)
        if (isDone && other->group == room->group) other->isBookmarked = isBookmarked;
}

// --- What is said

RoomLog::Range ChatApi::Take(ChatRoom& room, std::vector<ChatLine> lines) {
    // This has to run before the lines are moved into the log. Hidden lines raise newest too, and
    // an older page can't lower it.
    for (const ChatLine& line : lines) room.newest = std::max(room.newest, line.id);
    // Listeners are told only if either end of the log has moved, so an answer that repeats known
    // lines stays silent.
    const int64_t oldest = room.log.Oldest(), newest = room.log.Newest();
    const RoomLog::Range missing = room.log.Add(std::move(lines));
    if (room.log.Oldest() != oldest || room.log.Newest() != newest) Fire(ChatRoomChanged{room});
    CountNews();
    // The range that the log still lacks. Update fetches it; the callers that page or check a post
    // ignore it.
    return missing;
}

Task<bool> ChatApi::Update(std::shared_ptr<ChatRoom> room) {
    // Watch, a push and Post may all ask at the same time. A second call returns true at once,
    // without waiting for the first to finish.
    if (std::exchange(room->isAsking, true)) co_return true;
    const auto details = co_await Send<ChatAction::LIST_PUBLIC_GROUP_DETAILS>([&](auto& request) {
        request.add_group_id(room->group);
        // This makes the service push new lines, which OnCreate listens for.
        request.set_should_subscribe_downstream(true);
    });
    RoomLog::Range missing;
    bool isFound = false;
    if (details && details->chat_group_details_size())
        for (const ChannelDetails& channel : details->chat_group_details(0).channel_details()) {
            // The group's answer lists a channel for each faction, and only the one of this room
            // may go into its log.
            if (FactionOf(channel.data()) != room->faction) continue;
            isFound = true;
            room->channel = channel.channel_id();
            missing = Take(*room, Read(channel.recent_message(), *_playerApi));
        }
    // The recent messages may start later than the log ends. One further query fills that gap, and
    // if it fails the lines already taken stay.
    if (missing) {
        const auto page = co_await Send<ChatAction::QUERY_PUBLIC_GROUP_MESSAGE>([&](auto& request) {
            request.set_channel_id(room->channel);
            request.set_starting_message_id(missing.first);
            request.set_number_of_messages(missing.count);
        });
        if (page) Take(*room, Read(page->message(), *_playerApi));
    }
    // Every path after the guard has to reach this line. A return in between would leave the room
    // marked as asking, and it would never be updated again.
    room->isAsking = false;
    co_return isFound;
}

Task<> ChatApi::LoadOlder(std::shared_ptr<ChatRoom> room) {
    const RoomLog::Range range = room->log.Older();
    // The order matters: isPaging is set only when there is something to fetch, otherwise it would
    // stay set with nobody to clear it.
    if (!range || std::exchange(room->isPaging, true)) co_return;
    const auto page = co_await Send<ChatAction::QUERY_PUBLIC_GROUP_MESSAGE>([&](auto& request) {
        request.set_channel_id(room->channel);
        request.set_starting_message_id(range.first);
        request.set_number_of_messages(range.count);
    });
    room->isPaging = false;
    if (page) Take(*room, Read(page->message(), *_playerApi));
}

// The first visit makes the room count towards the news and starts the watch. The check for a
// running watch keeps it to a single loop.
void ChatApi::MarkSeen(ChatRoom& room) {
    room.wasVisited = true;
    room.seen = room.newest;
    CountNews();
    if (!_watching.Running()) _watching = Watch();
}

void ChatApi::Leave() {
    for (const auto& room : _rooms) room->left = room->newest;
    CountNews();
}

// Where the player has been, they hear of what is new while they are elsewhere.
Task<> ChatApi::Watch() {
    constexpr double kPause = 6;
    for (;;) {
        co_await Seconds(kPause);
        // Refresh may replace _rooms while an Update is awaited, so the round goes over a copy.
        // The pause lies between rounds, not between rooms.
        const auto rooms = _rooms;
        for (const auto& room : rooms)
            if (room->wasVisited) co_await Update(room);
    }
}

void ChatApi::CountNews() {
    int news = 0;
    // Counts from the later of the two marks. With newest 50, seen 40, left 45 and two hidden
    // lines after 45, the room adds 3.
    for (const auto& room : _rooms) news += room->NewsAfter(std::max(room->seen, room->left));
    // Fires only when the total has changed, so this may be called after any step that could
    // affect it.
    if (std::exchange(_news, news) != news) Fire(ChatNews{news});
}

// Whether the player's line stands in the room, after what was known before.
Task<bool> ChatApi::HasArrived(std::shared_ptr<ChatRoom> room, std::string text, int64_t before) {
    constexpr int kMostSince = 100;
    const auto ask = [&] {
        return Send<ChatAction::QUERY_PUBLIC_GROUP_MESSAGE>([&](auto& request) {
            request.set_channel_id(room->channel);
            // Starting right after the newest line known before the post keeps an earlier line
            // with the same words from passing for this one.
            request.set_starting_message_id(before + 1);
            request.set_number_of_messages(kMostSince);
        });
    };
    const auto since = co_await UntilAnswered(*this, ask);
    if (!since) co_return false;
    auto lines = Read(since->message(), *_playerApi);
    // The search has to come before Take, which moves the lines away. They are taken whether or
    // not the player's line is among them.
    const bool isThere = std::ranges::any_of(lines, [&](const ChatLine& line) {
        return line.sender.id == _playerApi->Player().player_id() && line.text == Trimmed(text);
    });
    Take(*room, std::move(lines));
    co_return isThere;
}

Task<ChatApi::Posted> ChatApi::Post(std::shared_ptr<ChatRoom> room, std::string text) {
    // Read before sending, because a push or an Update may raise newest while the post is under
    // way.
    const int64_t before = room->newest;
    const auto posted = co_await Send<ChatAction::POST_PUBLIC_GROUP_MESSAGE>([&](auto& request) {
        request.set_channel_id(room->channel);
        request.set_message(text);
    });
    ChatErrorCode::Code refusal;
    // Time is recorded only when the service itself gave a verdict: a success, or an error whose
    // text is a known code name. "Request failed: ..." is no such name and is skipped.
    if (_telemetry && (posted || ChatErrorCode::Code_Parse(posted.Error(), &refusal)))
        _telemetry->RecordTime<Ledgerline::Proto::OrvexTrackingPelloraProto>();
    if (!posted) {
        // A post without an answer may still have arrived. The room is searched for it, so that
        // the player isn't told to send again what already stands there.
        if (posted.IsLost()) {
            const bool isThere = co_await HasArrived(room, text, before);
            co_return isThere ? Posted::Yes : Posted::NoAnswer;
        }
        const std::string& error = posted.Error();
        if (error == "PLAYER_SUSPENDED" || error == "PLAYER_BANNED") co_return Posted::Suspended;
        co_return error == "FAILED_PRECONDITION" ? Posted::Rejected : Posted::NoAnswer;
    }
    // Asked before the general test below, which takes any status above OK for a rejection.
    if (posted->moderation_status() == PostPublicMessageResponse::RATE_LIMITED) co_return Posted::TooFast;
    if (posted->moderation_status() > PostPublicMessageResponse::OK) co_return Posted::Rejected;
    Update(room);  // should the push get lost
    co_return Posted::Yes;
}

// --- Moderation

Task<bool> ChatApi::Block(ChatPerson person) {
    // The person's name, level and faction are sent along as metadata, and GetBlockedPlayers reads
    // them back. The faction goes by name, which ReadFaction tries first.
    const auto ask = [&] {
        return Send<ChatAction::BLOCK_PLAYER>([&](auto& request) {
            request.set_blockee_id(person.id);
            auto& about = *request.mutable_metadata()->mutable_property();
            about[kName].set_string_value(person.name);
            about[kLevel].set_string_value(person.level);
            about[kFaction].set_string_value(Faction::FactionColor_Name(person.faction));
        });
    };
    const auto answer = co_await UntilAnswered(*this, ask);
    if (!answer) co_return false;
    // A listener may cause the list to change, so a copy is walked. The lines are hidden before
    // CountNews, because hidden lines are subtracted from the news.
    for (const auto& room : std::vector(_rooms)) {
        room->log.Hide(person.id);
        Fire(ChatRoomChanged{*room});
    }
    CountNews();
    co_return true;
}

// What they said comes without its words while they are blocked, so all of it is read anew.
Task<bool> ChatApi::Unblock(std::string playerId) {
    const auto ask = [&] {
        return Send<ChatAction::UNBLOCK_PLAYER>([&](auto& request) { request.set_blockee_id(playerId); });
    };
    const auto answer = co_await UntilAnswered(*this, ask);
    if (!answer) co_return false;
    for (const auto& room : std::vector(_rooms)) {
        // Only the log is emptied. The channel and the marks of what was read stay, and the lines
        // return when Update next asks.
        room->log = RoomLog();
        Fire(ChatRoomChanged{*room});
    }
    co_return true;
}

Task<Answer<std::vector<BlockedPerson>>> ChatApi::GetBlockedPlayers() {
    const auto answer = co_await Send<ChatAction::GET_BLOCK_LIST>();
    if (!answer) co_return answer.Why();
    std::vector<BlockedPerson> people;
    for (const auto& entry : answer->block_list()) {
        BlockedPerson& person = people.emplace_back(BlockedPerson{Read(entry.blockee(), entry.metadata())});
        // Without a positive timestamp since stays empty, rather than showing a date in 1970.
        if (const int64_t since = entry.blocked_since_timestamp_ms(); since > 0)
            person.since = DateTime{std::chrono::milliseconds(since)};
    }
    co_return std::move(people);
}

// The lines around the reported one are fetched first and sent with the report. If they can't be
// read, nothing is flagged and the answer is NothingRead.
Task<ChatApi::Reported> ChatApi::Report(
    std::shared_ptr<ChatRoom> room, int64_t lineId,
    Corvane::Chat::Moderation::Protos::FlagChatMessageRequest_FlagCategory_Category why) {
    constexpr int kAround = 5;
    const auto context = co_await Send<ChatAction::QUERY_PUBLIC_GROUP_MESSAGE>([&](auto& request) {
        request.set_channel_id(room->channel);
        request.set_starting_message_id(std::max<int64_t>(lineId - kAround, 1));
        request.set_number_of_messages(2 * kAround + 1);
    });
    if (!context) co_return Reported::NothingRead;
    const auto answer = co_await Send<ChatAction::FLAG_CHAT_MESSAGE>([&](auto& request) {
        request.set_channel_url(room->channel);
        request.set_message_id(lineId);
        request.set_flag_category(why);
        *request.mutable_chat_message_context() = context->message();
    });
    co_return answer ? Reported::Yes : Reported::No;
}

// --- Private groups

Task<AnswerTo<ChatAction::LIST_PRIVATE_CHAT_GROUP>> ChatApi::GetPrivateChatRooms() {
    // The private group calls pass the service's answer on as it is. They touch neither _rooms nor
    // the news, so the caller keeps its own log and handles failures.
    return Send<ChatAction::LIST_PRIVATE_CHAT_GROUP>();
}
Task<AnswerTo<ChatAction::LIST_PRIVATE_CHAT_GROUP_DETAILS>> ChatApi::GetPrivateGroupDetails(
    std::span<const std::string> groupIds, bool shouldSubscribeDownstream) {
    return Send<ChatAction::LIST_PRIVATE_CHAT_GROUP_DETAILS>([&](auto& request) {
        request.mutable_group_id()->Add(groupIds.begin(), groupIds.end());
        request.set_should_subscribe_downstream(shouldSubscribeDownstream);
    });
}
Task<AnswerTo<ChatAction::QUERY_PRIVATE_GROUP_MESSAGE>> ChatApi::QueryPrivateChatMessages(
    const std::string& channelId, RoomLog::Range range) {
    // The range has the same form as in Update and LoadOlder, so a caller with its own RoomLog can
    // pass on what that log reports as missing or older.
    return Send<ChatAction::QUERY_PRIVATE_GROUP_MESSAGE>([&](auto& request) {
        request.set_channel_id(channelId);
        request.set_starting_message_id(range.first);
        request.set_number_of_messages(range.count);
    });
}
Task<AnswerTo<ChatAction::POST_PRIVATE_GROUP_MESSAGE>> ChatApi::PostPrivateMessage(
    const std::string& channelId, const std::string& message) {
    // Unlike Post, this neither looks for a lost message nor interprets the answer, so the caller
    // has to do both.
    return Send<ChatAction::POST_PRIVATE_GROUP_MESSAGE>([&](auto& request) {
        request.set_channel_id(channelId);
        request.set_message(message);
    });
}
Task<AnswerTo<ChatAction::ADD_PRIVATE_GROUP_MEMBER>> ChatApi::AddPrivateGroupMember(
    const std::string& groupId, std::span<const std::string> userIds) {
    // All the users go into a single request, so there is one answer for the whole set and not one
    // for each user.
    return Send<ChatAction::ADD_PRIVATE_GROUP_MEMBER>([&](auto& request) {
        request.set_group_id(groupId);
        request.mutable_user_id()->Add(userIds.begin(), userIds.end());
    });
}
Task<AnswerTo<ChatAction::REMOVE_PRIVATE_GROUP_MEMBER>> ChatApi::RemovePrivateGroupMember(
    const std::string& groupId, std::span<const std::string> userIds) {
    return Send<ChatAction::REMOVE_PRIVATE_GROUP_MEMBER>([&](auto& request) {
        request.set_group_id(groupId);
        request.mutable_user_id()->Add(userIds.begin(), userIds.end());
    });
}

}  // namespace Orvex
