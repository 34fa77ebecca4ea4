/*
 * Gathers what the game can ask about friends, invitations, profiles, settings and notifications.
 * Methods that return a Task of an AnswerTo name a SocialAction and go out through the Exchange of
 * GameSocialService, which picks the host and lifts a remembered ban before it sends. Those that
 * return a ResponseTo name a Method and are calls to the game server itself, outside that path.
 * Lists of friends that arrive are also announced as signals, so a listener needn't have asked.
 * The object keeps one piece of state between calls, the last accepted room invitation.
 */
#pragma once

#include <set>
#include <span>

#include "protocol/Forward.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Social.h"
#include "services/social/SocialService.h"

namespace Corvane::Platform::Protos {
class GetFriendDetailsResponse_FriendDetailsEntryProto;
class UpdateProfileRequest_ProfileProto;
// Naming the underlying type lets these enums be passed and returned by value here without the
// generated protocol headers. It has to stay the same as in their definitions, or the code won't
// compile where both are seen.
enum FriendDetailsProto_OnlineStatus : int;
enum UpdateIncomingGameInviteRequest_NewStatus : int;
}  // namespace Corvane::Platform::Protos

namespace Orvex {

class GameMasterTemplateUpdate;

// This game, among the maker's.
inline constexpr const char* kThisGame = "varsafw";

// Others see from now on whether the player is here, or don't.
struct ConsentStatusChanged {};
// A list of friends has come, whoever asked for it.
struct FriendListUpdated {
    // Borrowed from whoever raises the signal. A handler that needs the list after it returns must
    // copy it.
    const ReplyOf<SocialAction::LIST_FRIENDS>& Friends;
};
// The counterpart for the list across games. It is a type of its own because the two replies are
// different messages, so a listener that must work with either setting has to handle both signals.
struct CrossGameFriendsListUpdated {
    const ReplyOf<SocialAction::LIST_FRIENDS_V2>& Friends;
};

// Friends, in this game and across the maker's games.
class SocialApi : public GameSocialService {
public:
    // Constructor and destructor are defined out of line, so that this header can own a message
    // through a pointer without needing its full definition.
    SocialApi();
    ~SocialApi() override;

    // --- The list of friends. The game's settings say which of the two is in use; the other gives none.
    Task<AnswerTo<SocialAction::LIST_FRIENDS>> GetFriendsList();
    // While the other list is in use, this ends in a failure and sends no request.
    Task<AnswerTo<SocialAction::LIST_FRIENDS_V2>> GetCrossGameFriendsList();
    // Fetches the list to count it, so it costs a request and raises FriendListUpdated as a side
    // effect: a reply with one friend gives 1 and one signal.
    Task<int32_t> GetFriendCount();
    // Keeps a failure apart from an empty set. Use this one where having no friends and not
    // knowing them must lead to different things.
    Task<Answer<std::set<std::string>>> ReadFriendIds();
    Task<std::set<std::string>> GetFriendIds();  // none while the service can't say

    // --- Friends
    Task<AnswerTo<SocialAction::LIST_FRIEND_STATUS>> GetFriendDetails(std::span<const std::string> playerIds);
    // The ids are borrowed, as with the other spans here: the strings must outlive the method's
    // use of them.
    Task<AnswerTo<SocialAction::GET_FRIEND_DETAILS_V2>> GetFriendDetailsForCrossGameFriendList(
        std::span<const std::string> playerIds);
    // Static, because the entry alone decides the result; no request is made.
    static Corvane::Platform::Protos::FriendDetailsProto_OnlineStatus GetOnlineStatus(
        const Corvane::Platform::Protos::GetFriendDetailsResponse_FriendDetailsEntryProto& entry);
    Task<AnswerTo<SocialAction::IS_MY_FRIEND>> IsMyFriend(const std::string& id);
    Task<AnswerTo<SocialAction::REMOVE_FRIEND>> RemoveFriend(const std::string& id);
    Task<AnswerTo<SocialAction::UPDATE_FRIENDSHIP_V2>> SetFriendNickname(const std::string& friendId,
                                                                         const std::string& nickname);

    // --- Becoming friends
    Task<AnswerTo<SocialAction::CREATE_INVITE_CODE>> GetNewFriendCode(bool forceGenerate);
    Task<AnswerTo<SocialAction::SEARCH_PLAYER>> SearchPlayer(const std::string& friendCode);
    Task<AnswerTo<SocialAction::SEND_FRIEND_INVITE>> SendFriendInvite(const std::string& friendCode,
                                                                      const std::string& id);
    // A Method, unlike the single invitation above, so neither the social host nor the remembered
    // ban plays a part.
    ResponseTo<Method::SEND_BATCH_FRIEND_INVITE> SendBatchFriendInvite(
        std::span<const std::string> playerIds);
    Task<AnswerTo<SocialAction::ACCEPT_FRIEND_INVITE>> AcceptFriendInvite(const std::string& id);
    Task<AnswerTo<SocialAction::DECLINE_FRIEND_INVITE>> DeclineFriendInvite(const std::string& id);
    Task<AnswerTo<SocialAction::CANCEL_FRIEND_INVITE>> CancelFriendInvite(const std::string& id);
    Task<AnswerTo<SocialAction::LIST_INCOMING_FRIEND_INVITES>> GetIncomingFriendInvites();
    Task<AnswerTo<SocialAction::LIST_OUTGOING_FRIEND_INVITES>> GetOutgoingFriendInvites();

    // --- Inviting friends to play
    Task<AnswerTo<SocialAction::INVITE_GAME_V2>> SendGameInvite(const std::string& appKey,
                                                                const std::string& friendId);
    Task<AnswerTo<SocialAction::GET_INCOMING_GAME_INVITES_V2>> GetIncomingGameInvites();
    Task<AnswerTo<SocialAction::UPDATE_INCOMING_GAME_INVITE_V2>> UpdateIncomingGameInvite(
        const std::string& appKey,
        Corvane::Platform::Protos::UpdateIncomingGameInviteRequest_NewStatus status);
    Task<AnswerTo<SocialAction::DISMISS_OUTGOING_GAME_INVITES_V2>> DismissSendInvites(
        std::span<const std::string> inviteAppKeys, const std::string& friendId);
    // An accepted invitation is remembered, a refused one changes nothing. For the same room the
    // new players are merged in without duplicates: a and b, then b and c, leaves a, b, c. For
    // another room the list starts over.
    ResponseTo<Method::INVITE_TO_FABLED_HARVEST> InviteToFabledHarvest(
        const std::string& gameId, int64_t roomId, const std::string& poiId,
        std::span<const std::string> playerIds);
    // With everybody who has been invited to that room; empty before the first invitation.
    const FabledHarvest::Rpc::InviteToFabledHarvestRequestProto& LastInvitedFabledHarvest() const {
        // The reference stays good as long as this object lives, but what it shows changes with
        // the next accepted invitation.
        return *_lastInvitedFabledHarvest;
    }
    // Read it together with the list above, which belongs to this room. It is 0 until an
    // invitation has been accepted.
    int64_t LastInvitedFabledHarvestRoomId() const { return _lastInvitedFabledHarvestRoomId; }

    // --- Profiles and settings
    Task<AnswerTo<SocialAction::GET_PROFILE_V2>> GetMyProfile();
    // A refusal by the service, such as ERROR_NOT_FRIEND, comes as an answer with that result and
    // not as a failure, so callers have to check both.
    Task<AnswerTo<SocialAction::GET_PROFILE_V2>> GetFriendProfile(const std::string& playerId);
    Task<AnswerTo<SocialAction::UPDATE_PROFILE_V2>> UpdateProfile(
        const Corvane::Platform::Protos::UpdateProfileRequest_ProfileProto& profile);
    Task<AnswerTo<SocialAction::GET_PLAYER_SETTINGS>> GetPlayerSettings();
    Task<AnswerTo<SocialAction::SAVE_PLAYER_SETTINGS>> SavePlayerSettings(
        const Corvane::Platform::Protos::PlayerSettingsProto& settings);
    Task<AnswerTo<SocialAction::GET_ACCOUNT_SETTINGS>> GetAccountSettings();
    // What the changes leave out stays as it is.
    Task<AnswerTo<SocialAction::SET_ACCOUNT_SETTINGS>> SetAccountSettings(
        const Corvane::Platform::Protos::AccountSettingsProto& changes);
    Task<AnswerTo<SocialAction::GET_CLIENT_FEATURE_FLAGS_V2>> GetFeatureFlags(
        const std::string& countryCode = "");

    // --- Notifications
    Task<AnswerTo<SocialAction::GET_INBOX>> GetInbox(bool isHistory, bool isReverse, int64_t notBeforeMs);
    Task<AnswerTo<SocialAction::OPT_OUT_PUSH_NOTIFICATION_CATEGORY>> OptOutPushNotificationCategory(
        std::span<const std::string> templateCategories);
    ResponseTo<Method::GET_PLAYER_NOTIFICATION_SETTINGS> GetPlayerNotificationSettings();

    // --- Facebook. The access token is passed on and not kept.
    Task<AnswerTo<SocialAction::SEND_FACEBOOK_FRIEND_INVITE>> InviteFacebookFriend(
        const std::string& accessToken, const std::string& fbUserId);
    Task<AnswerTo<SocialAction::UPDATE_FACEBOOK_STATUS>> UpdateFacebookStatus(const std::string& accessToken,
                                                                              bool forceUpdate);
    Task<AnswerTo<SocialAction::GET_FACEBOOK_FRIEND_LIST>> GetFacebookFriendList(
        const std::string& accessToken, const std::string& cursor, int32_t limit);

private:
    // Decides between the two lists of friends.
    bool IsCrossGame() const;

    Inject<GameMasterTemplateUpdate> _gameMaster;
    // The pointer is const, so the message is changed in place and never swapped for another.
    // References handed out by the getter rely on that.
    const std::unique_ptr<FabledHarvest::Rpc::InviteToFabledHarvestRequestProto> _lastInvitedFabledHarvest;
    int64_t _lastInvitedFabledHarvestRoomId = 0;
};

}  // namespace Orvex
