#pragma once

#include "chat/RoomLog.h"
#include "rpc/calls/Chat.h"
#include "services/social/ProxiedService.h"

namespace Corvane::Chat::Moderation::Protos {
enum FlagChatMessageRequest_FlagCategory_Category : int;
}
namespace Corvane::Platform::Mimeo {
class ActionManager;
class DeviceManager;
}  // namespace Corvane::Platform::Mimeo

namespace Orvex {

class OrvexTelemetry;
class PlayerApi;
class RegionMapApi;

// One room, as the player knows it. It stays when the screen is closed: what is said meanwhile is counted.
struct ChatRoom {
    std::string group;  // the place
    Faction::FactionColor faction{};
    std::string address, photo;
    bool isNear = false, isBookmarked = false;

    std::string channel;  // empty until the service has told it
    RoomLog log;
    bool wasVisited = false;
    int64_t seen = 0;    // the last line that was on the screen
    int64_t left = 0;    // the newest when the player left the chat
    int64_t newest = 0;  // that was ever heard of
    bool isAsking = false, isPaging = false;

    int Unread() const { return NewsAfter(seen); }
    int NewsAfter(int64_t line) const { return wasVisited ? int(newest - line) - log.HiddenAfter(line) : 0; }
};

// A room has something new, or more of the past.
struct ChatRoomChanged {
    const ChatRoom& Room;
};

struct BlockedPerson : ChatPerson {
    std::optional<DateTime> since;
};

// The chat rooms of the places near the player, and what is said there. Why something was refused is the name
// of the service's error, such as PLAYER_SUSPENDED.
class ChatApi : public ProxiedService {
public:
    void OnCreate() override;

    // For each place near the player the room of their faction and that of everybody, then those where they
    // have been. False when the server can't say which are near.
    Task<bool> Refresh();
    const std::vector<std::shared_ptr<ChatRoom>>& Rooms() const { return _rooms; }
    // PLAYER_WARNED, PLAYER_SUSPENDED or PLAYER_BANNED, for whoever is.
    const std::string& Standing() const { return _standing; }
    Task<> SetBookmark(std::shared_ptr<ChatRoom> room, bool isBookmarked);

    // Asks for what is new; from then on it also comes by itself. False when the service can't say.
    Task<bool> Update(std::shared_ptr<ChatRoom> room);
    Task<> LoadOlder(std::shared_ptr<ChatRoom> room);
    // The player has read all of it.
    void MarkSeen(ChatRoom& room);
    // From now on the news are told that come while the player is elsewhere.
    void Leave();

    enum class Posted { Yes, TooFast, Rejected, Suspended, NoAnswer };
    Task<Posted> Post(std::shared_ptr<ChatRoom> room, std::string text);

    // --- Moderation
    Task<bool> Block(ChatPerson person);
    Task<bool> Unblock(std::string playerId);
    Task<Answer<std::vector<BlockedPerson>>> GetBlockedPlayers();
    // With what was said around it.
    enum class Reported { Yes, NothingRead, No };
    Task<Reported> Report(
        std::shared_ptr<ChatRoom> room, int64_t lineId,
        Corvane::Chat::Moderation::Protos::FlagChatMessageRequest_FlagCategory_Category why);

    // --- Private groups
    Task<AnswerTo<ChatAction::LIST_PRIVATE_CHAT_GROUP>> GetPrivateChatRooms();
    Task<AnswerTo<ChatAction::LIST_PRIVATE_CHAT_GROUP_DETAILS>> GetPrivateGroupDetails(
        std::span<const std::string> groupIds, bool shouldSubscribeDownstream);
    Task<AnswerTo<ChatAction::QUERY_PRIVATE_GROUP_MESSAGE>> QueryPrivateChatMessages(
        const std::string& channelId, RoomLog::Range range);
    Task<AnswerTo<ChatAction::POST_PRIVATE_GROUP_MESSAGE>> PostPrivateMessage(const std::string& channelId,
                                                                              const std::string& message);
    Task<AnswerTo<ChatAction::ADD_PRIVATE_GROUP_MEMBER>> AddPrivateGroupMember(
        const std::string& groupId, std::span<const std::string> userIds);
    Task<AnswerTo<ChatAction::REMOVE_PRIVATE_GROUP_MEMBER>> RemovePrivateGroupMember(
        const std::string& groupId, std::span<const std::string> userIds);

private:
    Task<Answer<std::string>> Exchange(uint32_t action, std::string request, bool unbatched) override;

    RoomLog::Range Take(ChatRoom& room, std::vector<ChatLine> lines);
    Task<bool> HasArrived(std::shared_ptr<ChatRoom> room, std::string text, int64_t before);
    void CountNews();
    Task<> Watch();

    Inject<Corvane::Platform::Mimeo::ActionManager> _actions;
    Inject<Corvane::Platform::Mimeo::DeviceManager> _device;
    Inject<PlayerApi> _playerApi;
    Inject<RegionMapApi> _regions;
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    std::vector<std::shared_ptr<ChatRoom>> _rooms;
    std::string _standing;
    int _news = 0;
    Task<> _watching;
};

}  // namespace Orvex
