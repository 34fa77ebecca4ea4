#pragma once

#include "avatar/PersonRow.h"
#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/social/Answer.h"

namespace Orvex {

class Choices;
class Friends;
class SocialApi;

// What is known of a friend just now.
struct FriendStatusDetails {
    bool IsOnline = false;
    std::string LastAppPlayed;
    Acquaintance Here;  // who they are in this game
    // Other games that the player has asked them to play, and those that they don't want to ask about.
    std::vector<std::string> SentInvites, DismissedSendInvites;
};

// What the player does with a friend across the maker's games. It ends with nothing, or with why it failed.
class CorvaneFriendService : public Service {
public:
    Task<Answer<FriendStatusDetails>> GetFriendStatus(std::string friendId);
    Task<std::string> SetFriendNickname(std::string friendId, std::string nickname);
    Task<std::string> RemoveFriend(std::string friendId);
    Task<std::string> SendGameInvite(std::string appKey, std::string friendId);
    Task<std::string> DismissSendInvites(std::vector<std::string> inviteAppKeys, std::string friendId);

private:
    Task<std::string> TrySendGameInvite(std::string appKey, std::string friendId);

    Inject<Choices> _choices;
    Inject<Friends> _friends;
    Inject<SocialApi> _social;
};

}  // namespace Orvex
