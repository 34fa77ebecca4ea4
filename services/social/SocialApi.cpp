/*
 * Carries the social side of the game: friends, invites, profiles, settings, notifications and
 * Facebook. Operations named by a SocialAction go through Send to the service behind the game
 * server, those named by a Method through Call to the game server itself. An Answer from Send
 * holds a value even when the reply's result is a refusal, so callers have to look at the result
 * or pass it through Accepted. Two friend lists exist, and a feature flag decides which one may be
 * asked for. Fetched lists are announced by events, and the last successful Fabled Harvest
 * invitation is remembered.
 */
#include "services/social/SocialApi.h"

#include "engine/core/Log.h"
#include "protocol/chat/ChatRpc.pb.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/social/PlayerNotificationSettings.pb.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialClientFeatures.pb.h"
#include "protocol/social/SocialNotificationClient.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"

namespace Orvex {

using namespace Corvane::Platform::Protos;
using FabledHarvest::Rpc::InviteToFabledHarvestRequestProto;

// Sent with both the cross-game list and the details of its friends, so that the two requests
// speak of the same feature.
constexpr auto kCrossGameFriendList =
    SocialClientFeatures_CrossGameSocialClientSettingsProto::CROSS_GAME_FRIEND_LIST;

// Starts with an empty invitation, so that the first successful one can be compared with it and no
// null check is needed.
SocialApi::SocialApi() : _lastInvitedFabledHarvest(std::make_unique<InviteToFabledHarvestRequestProto>()) {}
// Defined here, where the protobuf type is complete, which deleting the invitation requires.
SocialApi::~SocialApi() = default;

// --- The list of friends

bool SocialApi::IsCrossGame() const { return _gameMaster->IsFeatureEnabled(FeatureFlags::SOCIAL_V2); }

// Only works while the cross-game list is switched off; otherwise it fails at once without a
// request. That failure isn't marked as lost, since nothing was sent. A refused reply is still
// returned as a value, just without the event.
Task<AnswerTo<SocialAction::LIST_FRIENDS>> SocialApi::GetFriendsList() {
    if (IsCrossGame()) co_return Failure{"The list of all games' friends is in use"};
    auto friends = co_await Send<SocialAction::LIST_FRIENDS>();
    // Listeners get the new list before the caller does, and only when it is a real one: a refused
    // reply would look to them like a player without friends.
    if (friends && friends->result() == friends->SUCCESS) Fire(FriendListUpdated{*friends});
    co_return friends;
}

// The counterpart of GetFriendsList, for when the flag is on. At any moment one of the two
// refuses, so callers that don't care which list is in use should go through GetFriendIds.
Task<AnswerTo<SocialAction::LIST_FRIENDS_V2>> SocialApi::GetCrossGameFriendsList() {
    if (!IsCrossGame()) co_return Failure{"The list of this game's friends is in use"};
    auto friends = co_await Send<SocialAction::LIST_FRIENDS_V2>(
        [](auto& request) { request.set_feature(kCrossGameFriendList); });
    if (friends && friends->result() == friends->SUCCESS) Fire(CrossGameFriendsListUpdated{*friends});
    co_return friends;
}

// Picks the list that the flag allows and brings both down to a set of ids. It goes through the
// public methods, so reading the ids also fires the event for a fresh list.
Task<Answer<std::set<std::string>>> SocialApi::ReadFriendIds() {
    std::set<std::string> ids;
    const auto read = [&ids](const auto& entries) {
        for (const auto& entry : entries) ids.insert(entry.player_id());
    };
    if (IsCrossGame()) {
        // Accepted turns a refusal into a failure; without it, a refused reply would be read as an
        // empty list.
        const auto friends = Accepted(co_await GetCrossGameFriendsList(), "");
        if (!friends) co_return friends.Why();
        read(friends->friend_summary());
    } else {
        const auto friends = Accepted(co_await GetFriendsList(), "");
        if (!friends) co_return friends.Why();
        // The underscore comes from protobuf, because friend is a keyword in C++.
        read(friends->friend_());
    }
    co_return std::move(ids);
}
// A failure comes out as an empty set here, so callers can't tell it from having no friends.
Task<std::set<std::string>> SocialApi::GetFriendIds() {
    const auto ids = co_await ReadFriendIds();
    co_return ids ? *ids : std::set<std::string>();
}
// Fetches the whole list for the number, and gives 0 when that fails.
Task<int32_t> SocialApi::GetFriendCount() { co_return int32_t((co_await GetFriendIds()).size()); }

// --- Friends

Task<AnswerTo<SocialAction::LIST_FRIEND_STATUS>> SocialApi::GetFriendDetails(
    std::span<const std::string> playerIds) {
    return Send<SocialAction::LIST_FRIEND_STATUS>(
        [&](auto& request) { request.mutable_player_id()->Add(playerIds.begin(), playerIds.end()); });
}

// Meant for ids from the cross-game list; the feature in the request says so.
Task<AnswerTo<SocialAction::GET_FRIEND_DETAILS_V2>> SocialApi::GetFriendDetailsForCrossGameFriendList(
    std::span<const std::string> playerIds) {
    return Send<SocialAction::GET_FRIEND_DETAILS_V2>([&](auto& request) {
        request.mutable_friend_id()->Add(playerIds.begin(), playerIds.end());
        request.set_feature(kCrossGameFriendList);
    });
}

// The entry carries the status as a value of another type. The cast keeps the number, so both
// enums have to number their values alike.
FriendDetailsProto::OnlineStatus SocialApi::GetOnlineStatus(
    const GetFriendDetailsResponse::FriendDetailsEntryProto& entry) {
    return FriendDetailsProto::OnlineStatus(entry.player_status().online_status());
}

Task<AnswerTo<SocialAction::IS_MY_FRIEND>> SocialApi::IsMyFriend(const std::string& id) {
    return Send<SocialAction::IS_MY_FRIEND>([&](auto& request) { request.set_player_id(id); });
}

// Fires no event; a list on screen stays as it was until it is fetched again.
Task<AnswerTo<SocialAction::REMOVE_FRIEND>> SocialApi::RemoveFriend(const std::string& id) {
    return Send<SocialAction::REMOVE_FRIEND>([&](auto& request) { request.set_player_id(id); });
}

// Of the friend's profile, only the nickname is filled in.
Task<AnswerTo<SocialAction::UPDATE_FRIENDSHIP_V2>> SocialApi::SetFriendNickname(const std::string& friendId,
                                                                                const std::string& nickname) {
    return Send<SocialAction::UPDATE_FRIENDSHIP_V2>([&](auto& request) {
        request.set_friend_id(friendId);
        request.mutable_friend_profile()->set_nickname(nickname);
    });
}

// --- Becoming friends

Task<AnswerTo<SocialAction::CREATE_INVITE_CODE>> SocialApi::GetNewFriendCode(bool forceGenerate) {
    return Send<SocialAction::CREATE_INVITE_CODE>(
        [&](auto& request) { request.set_force_generate_code(forceGenerate); });
}

Task<AnswerTo<SocialAction::SEARCH_PLAYER>> SocialApi::SearchPlayer(const std::string& friendCode) {
    return Send<SocialAction::SEARCH_PLAYER>([&](auto& request) { request.set_friend_code(friendCode); });
}

// Both the code and the id go into the request, just as the caller gives them.
Task<AnswerTo<SocialAction::SEND_FRIEND_INVITE>> SocialApi::SendFriendInvite(const std::string& friendCode,
                                                                             const std::string& id) {
    return Send<SocialAction::SEND_FRIEND_INVITE>([&](auto& request) {
        request.set_friend_code(friendCode);
        request.set_player_id(id);
    });
}

// One request for many players, answered by the game server itself; hence a response and not an
// Answer as from SendFriendInvite.
ResponseTo<Method::SEND_BATCH_FRIEND_INVITE> SocialApi::SendBatchFriendInvite(
    std::span<const std::string> playerIds) {
    return Call<Method::SEND_BATCH_FRIEND_INVITE>(
               [&](auto& request) { request.mutable_player_ids()->Add(playerIds.begin(), playerIds.end()); })
        .Then([](const auto& reply) { Log("BATCH INVITE RESPONSE:\n" + MessageJson(*reply, true)); });
}

// The id is that of the other player, not of the invite; the same holds for declining and
// cancelling.
Task<AnswerTo<SocialAction::ACCEPT_FRIEND_INVITE>> SocialApi::AcceptFriendInvite(const std::string& id) {
    return Send<SocialAction::ACCEPT_FRIEND_INVITE>([&](auto& request) { request.set_player_id(id); });
}

Task<AnswerTo<SocialAction::DECLINE_FRIEND_INVITE>> SocialApi::DeclineFriendInvite(const std::string& id) {
    return Send<SocialAction::DECLINE_FRIEND_INVITE>([&](auto& request) { request.set_player_id(id); });
}

Task<AnswerTo<SocialAction::CANCEL_FRIEND_INVITE>> SocialApi::CancelFriendInvite(const std::string& id) {
    return Send<SocialAction::CANCEL_FRIEND_INVITE>([&](auto& request) { request.set_player_id(id); });
}

Task<AnswerTo<SocialAction::LIST_INCOMING_FRIEND_INVITES>> SocialApi::GetIncomingFriendInvites() {
    return Send<SocialAction::LIST_INCOMING_FRIEND_INVITES>();
}

Task<AnswerTo<SocialAction::LIST_OUTGOING_FRIEND_INVITES>> SocialApi::GetOutgoingFriendInvites() {
    return Send<SocialAction::LIST_OUTGOING_FRIEND_INVITES>();
}

// --- Inviting friends to play

Task<AnswerTo<SocialAction::INVITE_GAME_V2>> SocialApi::SendGameInvite(const std::string& appKey,
                                                                       const std::string& friendId) {
    // Written before the request goes out, so the line is there even if no reply ever comes.
    Log::Warning("SendGameInvite " + appKey + " " + friendId);
    return Send<SocialAction::INVITE_GAME_V2>([&](auto& request) {
        request.set_app_key(appKey);
        request.set_friend_id(friendId);
    });
}

Task<AnswerTo<SocialAction::GET_INCOMING_GAME_INVITES_V2>> SocialApi::GetIncomingGameInvites() {
    return Send<SocialAction::GET_INCOMING_GAME_INVITES_V2>();
}

// One call for whatever becomes of an invite; the new status says which. The invite is named by
// the game's key alone, without the friend.
Task<AnswerTo<SocialAction::UPDATE_INCOMING_GAME_INVITE_V2>> SocialApi::UpdateIncomingGameInvite(
    const std::string& appKey, UpdateIncomingGameInviteRequest::NewStatus status) {
    return Send<SocialAction::UPDATE_INCOMING_GAME_INVITE_V2>([&](auto& request) {
        request.set_app_key(appKey);
        request.set_new_status(status);
    });
}

// Takes back the invites to several games at once, but for one friend at a time.
Task<AnswerTo<SocialAction::DISMISS_OUTGOING_GAME_INVITES_V2>> SocialApi::DismissSendInvites(
    std::span<const std::string> inviteAppKeys, const std::string& friendId) {
    return Send<SocialAction::DISMISS_OUTGOING_GAME_INVITES_V2>([&](auto& request) {
        request.mutable_app_key()->Add(inviteAppKeys.begin(), inviteAppKeys.end());
        request.set_friend_id(friendId);
    });
}

// Invites players and, once that has succeeded, remembers whom. Further invitations to the same
// game and room add to the remembered players; another game or room starts afresh.
ResponseTo<Method::INVITE_TO_FABLED_HARVEST> SocialApi::InviteToFabledHarvest(
    const std::string& gameId, int64_t roomId, const std::string& poiId,
    std::span<const std::string> playerIds) {
    // Built before the call because it is needed twice: as the request, and as a copy that the
    // callback owns until the reply arrives.
    InviteToFabledHarvestRequestProto invitation;
    invitation.set_game_id(gameId);
    invitation.set_poi_id(poiId);
    invitation.mutable_player_ids()->Add(playerIds.begin(), playerIds.end());
    return Call<Method::INVITE_TO_FABLED_HARVEST>([&](auto& request) { request = invitation; })
        .Then(*this, [invitation, roomId](SocialApi& self, const auto& reply) {
            Log("FABLED HARVEST RESPONSE : " + MessageJson(*reply, true));
            // A refused invitation leaves the remembered one and its room untouched.
            if (!reply.Success()) return;
            auto& last = *self._lastInvitedFabledHarvest;
            // The exchange stores the new room and compares the old one in a single step. It
            // stands first in the condition so that it runs in either case.
            if (std::exchange(self._lastInvitedFabledHarvestRoomId, roomId) != roomId ||
                last.game_id() != invitation.game_id()) {
                last = invitation;
                return;
            }
            // Players who are remembered already are skipped: after A and B, inviting B and C
            // leaves A, B and C. The place stays that of the first invitation.
            for (const std::string& id : invitation.player_ids())
                if (!std::ranges::count(last.player_ids(), id)) last.add_player_ids(id);
        });
}

// --- Profiles and settings

Task<AnswerTo<SocialAction::GET_PROFILE_V2>> SocialApi::GetMyProfile() { return GetFriendProfile(""); }

// Serves GetMyProfile as well, so a change to this request affects the player's own profile too.
Task<AnswerTo<SocialAction::GET_PROFILE_V2>> SocialApi::GetFriendProfile(const std::string& playerId) {
    return Send<SocialAction::GET_PROFILE_V2>([&](auto& request) { request.set_player_id(playerId); });
}

// The profile is copied whole into the request, so a field the caller leaves unset goes out unset.
Task<AnswerTo<SocialAction::UPDATE_PROFILE_V2>> SocialApi::UpdateProfile(
    const UpdateProfileRequest::ProfileProto& profile) {
    return Send<SocialAction::UPDATE_PROFILE_V2>(
        [&](auto& request) { *request.mutable_profile() = profile; });
}

Task<AnswerTo<SocialAction::GET_PLAYER_SETTINGS>> SocialApi::GetPlayerSettings() {
    return Send<SocialAction::GET_PLAYER_SETTINGS>();
}

// Like UpdateProfile, this sends the message as it stands; nothing is merged here with settings
// read earlier.
Task<AnswerTo<SocialAction::SAVE_PLAYER_SETTINGS>> SocialApi::SavePlayerSettings(
    const PlayerSettingsProto& settings) {
    return Send<SocialAction::SAVE_PLAYER_SETTINGS>(
        [&](auto& request) { *request.mutable_settings() = settings; });
}

Task<AnswerTo<SocialAction::GET_ACCOUNT_SETTINGS>> SocialApi::GetAccountSettings() {
    return Send<SocialAction::GET_ACCOUNT_SETTINGS>();
}

// Separate from the player settings, with a message and an action of its own.
Task<AnswerTo<SocialAction::SET_ACCOUNT_SETTINGS>> SocialApi::SetAccountSettings(
    const AccountSettingsProto& changes) {
    return Send<SocialAction::SET_ACCOUNT_SETTINGS>(
        [&](auto& request) { *request.mutable_settings() = changes; });
}

// These flags come from the social service for a country; IsCrossGame doesn't use them but asks
// the game master.
Task<AnswerTo<SocialAction::GET_CLIENT_FEATURE_FLAGS_V2>> SocialApi::GetFeatureFlags(
    const std::string& countryCode) {
    return Send<SocialAction::GET_CLIENT_FEATURE_FLAGS_V2>(
        [&](auto& request) { request.set_country_code(countryCode); });
}

// --- Notifications

Task<AnswerTo<SocialAction::GET_INBOX>> SocialApi::GetInbox(bool isHistory, bool isReverse,
                                                            int64_t notBeforeMs) {
    return Send<SocialAction::GET_INBOX>([&](auto& request) {
        request.set_is_history(isHistory);
        request.set_is_reverse(isReverse);
        // In milliseconds, unlike the seconds of private games.
        request.set_not_before_ms(notBeforeMs);
    });
}

// Names the categories to be silenced; the request has no field set here for turning one on again.
Task<AnswerTo<SocialAction::OPT_OUT_PUSH_NOTIFICATION_CATEGORY>> SocialApi::OptOutPushNotificationCategory(
    std::span<const std::string> templateCategories) {
    return Send<SocialAction::OPT_OUT_PUSH_NOTIFICATION_CATEGORY>([&](auto& request) {
        request.mutable_categories()->Add(templateCategories.begin(), templateCategories.end());
    });
}

// Asks the game server directly, so the result is a response, and Accepted doesn't apply to it.
ResponseTo<Method::GET_PLAYER_NOTIFICATION_SETTINGS> SocialApi::GetPlayerNotificationSettings() {
    return Call<Method::GET_PLAYER_NOTIFICATION_SETTINGS>();
}

// --- Facebook

Task<AnswerTo<SocialAction::SEND_FACEBOOK_FRIEND_INVITE>> SocialApi::InviteFacebookFriend(
    const std::string& accessToken, const std::string& fbUserId) {
    return Send<SocialAction::SEND_FACEBOOK_FRIEND_INVITE>([&](auto& request) {
        request.set_fb_access_token(accessToken);
        request.set_friend_fb_user_id(fbUserId);
    });
}

Task<AnswerTo<SocialAction::UPDATE_FACEBOOK_STATUS>> SocialApi::UpdateFacebookStatus(
    const std::string& accessToken, bool forceUpdate) {
    return Send<SocialAction::UPDATE_FACEBOOK_STATUS>([&](auto& request) {
        request.set_fb_access_token(accessToken);
        request.set_force_update(forceUpdate);
    });
}

// Fetches a single page. To read on, the caller has to call again with the cursor for the next
// one.
Task<AnswerTo<SocialAction::GET_FACEBOOK_FRIEND_LIST>> SocialApi::GetFacebookFriendList(
    const std::string& accessToken, const std::string& cursor, int32_t limit) {
    return Send<SocialAction::GET_FACEBOOK_FRIEND_LIST>([&](auto& request) {
        request.set_fb_access_token(accessToken);
        request.set_cursor(cursor);
        request.set_limit(limit);
    });
}

}  // namespace Orvex
