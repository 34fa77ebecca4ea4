/*
 * Lists the social operations in one macro and expands it twice, into the names of SocialAction
 * and then into the request and reply messages that belong to them. These operations have their
 * own enum and numbers, apart from those of PlatformClientAction, where PROXY_SOCIAL_ACTION is the
 * call that carries them. Entries made with Name have no messages here, among them the deleted and
 * reserved ones, which keep their numbers taken. The enum has to exist before the second
 * expansion, which names its values. As in the platform's list, a line comment between the entries
 * would cut off all that follow.
 */
#pragma once

#include "rpc/Call.h"

// The operation inside a social proxy request.
// clang-format off
#define SOCIAL_CALLS(Name, Call, ...)                                                                        \
    Name(0, UNKNOWN_SOCIAL_ACTION)                                                                           \
    Call(10000, SEARCH_PLAYER, SearchPlayerProto, SearchPlayerOutProto)                                      \
    Call(10002, SEND_FRIEND_INVITE, SendFriendInviteProto, SendFriendInviteOutProto)                         \
    Call(10003, CANCEL_FRIEND_INVITE, CancelFriendInviteProto, CancelFriendInviteOutProto)                   \
    Call(10004, ACCEPT_FRIEND_INVITE, AcceptFriendInviteProto, AcceptFriendInviteOutProto)                   \
    Call(10005, DECLINE_FRIEND_INVITE, DeclineFriendInviteProto, DeclineFriendInviteOutProto)                \
    Call(10006, LIST_FRIENDS, GetFriendsListProto, GetFriendsListOutProto)                                   \
    Call(10007, LIST_OUTGOING_FRIEND_INVITES, GetOutgoingFriendInvitesProto, GetOutgoingFriendInvitesOutProto) \
    Call(10008, LIST_INCOMING_FRIEND_INVITES, GetIncomingFriendInvitesProto, GetIncomingFriendInvitesOutProto) \
    Call(10009, REMOVE_FRIEND, RemoveFriendProto, RemoveFriendOutProto)                                      \
    Call(10010, LIST_FRIEND_STATUS, GetFriendDetailsProto, GetFriendDetailsOutProto)                         \
    Call(10011, SEND_FACEBOOK_FRIEND_INVITE, InviteFacebookFriendProto, InviteFacebookFriendOutProto)        \
    Call(10012, IS_MY_FRIEND, IsMyFriendProto, IsMyFriendOutProto)                                           \
    Call(10013, CREATE_INVITE_CODE, GetFriendCodeProto, GetFriendCodeOutProto)                               \
    Call(10014, GET_FACEBOOK_FRIEND_LIST, GetFacebookFriendListProto, GetFacebookFriendListOutProto)         \
    Call(10015, UPDATE_FACEBOOK_STATUS, UpdateFacebookStatusProto, UpdateFacebookStatusOutProto)             \
    Call(10016, SAVE_PLAYER_SETTINGS, SavePlayerSettingsProto, SavePlayerSettingsOutProto)                   \
    Call(10017, GET_PLAYER_SETTINGS, GetPlayerSettingsProto, GetPlayerSettingsOutProto)                      \
    Name(10018, GET_CORVANE_FRIEND_LIST_DELETED) Name(10019, GET_CORVANE_FRIEND_DETAILS_DELETED)             \
    Name(10020, SEND_CORVANE_FRIEND_INVITE_DELETED)                                                          \
    Call(10021, SET_ACCOUNT_SETTINGS, SetAccountSettingsProto, SetAccountSettingsOutProto)                   \
    Call(10022, GET_ACCOUNT_SETTINGS, GetAccountSettingsProto, GetAccountSettingsOutProto)                   \
    Name(10023, ADD_FAVORITE_FRIEND) Name(10024, REMOVE_FAVORITE_FRIEND)                                     \
    Call(10101, REGISTER_PUSH_NOTIFICATION, PushNotificationRegistryProto, PushNotificationRegistryOutProto) \
    Call(10102, UNREGISTER_PUSH_NOTIFICATION, PushNotificationRegistryProto, PushNotificationRegistryOutProto) \
    Call(10103, UPDATE_NOTIFICATION, UpdateNotificationProto, UpdateNotificationOutProto)                    \
    Call(10104, OPT_OUT_PUSH_NOTIFICATION_CATEGORY, OptOutProto, OptOutProto)                                \
    Call(10105, GET_INBOX, GetInboxV2Proto, GetNotificationInboxOutProto)                                    \
    Name(10201, GET_SIGNED_URL) Name(10202, SUBMIT_IMAGE) Name(10203, GET_PHOTOS) Name(10204, DELETE_PHOTO)  \
    Name(10205, FLAG_PHOTO)                                                                                  \
    Call(20001, UPDATE_PROFILE_V2, UpdateProfileRequest, UpdateProfileResponse)                              \
    Call(20002, UPDATE_FRIENDSHIP_V2, UpdateFriendshipRequest, UpdateFriendshipResponse)                     \
    Call(20003, GET_PROFILE_V2, GetProfileRequest, GetProfileResponse)                                       \
    Call(20004, INVITE_GAME_V2, InviteGameRequest, InviteGameResponse)                                       \
    Name(20005, RESERVED_ACTION_2)                                                                           \
    Call(20006, LIST_FRIENDS_V2, ListFriendsRequest, ListFriendsResponse)                                    \
    Call(20007, GET_FRIEND_DETAILS_V2, GetFriendDetailsRequest, GetFriendDetailsResponse)                    \
    Call(20008, GET_CLIENT_FEATURE_FLAGS_V2, GetClientFeatureFlagsRequest, GetClientFeatureFlagsResponse)    \
    Name(20009, RESERVED_ACTION_1)                                                                           \
    Call(20010, GET_INCOMING_GAME_INVITES_V2, GetIncomingGameInvitesRequest, GetIncomingGameInvitesResponse) \
    Call(20011, UPDATE_INCOMING_GAME_INVITE_V2, UpdateIncomingGameInviteRequest, UpdateIncomingGameInviteResponse) \
    Call(20012, DISMISS_OUTGOING_GAME_INVITES_V2, DismissOutgoingGameInvitesRequest, DismissOutgoingGameInvitesResponse) \
    Call(20013, SYNC_CONTACT_LIST_V2, SyncContactListRequest, SyncContactListResponse)                       \
    Call(20014, SEND_CONTACT_LIST_FRIEND_INVITE_V2, SendContactListFriendInviteRequest, SendContactListFriendInviteResponse) \
    Call(20015, REFER_CONTACT_LIST_FRIEND_V2, ReferContactListFriendRequest, ReferContactListFriendResponse) \
    Call(20016, GET_CONTACT_LIST_INFO_V2, GetContactListInfoRequest, GetContactListInfoResponse)             \
    Call(20017, DISMISS_CONTACT_LIST_UPDATE_V2, DismissContactListUpdateRequest, DismissContactListUpdateResponse) \
    Call(20018, NOTIFY_CONTACT_LIST_FRIENDS_V2, NotifyContactListFriendsRequest, NotifyContactListFriendsResponse) \
    Name(20019, RESERVED_ACTION_6) Name(20020, RESERVED_ACTION_7) Name(20400, RESERVED_ACTION_3)             \
    Name(20401, RESERVED_ACTION_4) Name(20402, RESERVED_ACTION_5)
// clang-format on

namespace Corvane::Social::Protos {
// Some names stand in both enums with different numbers: REGISTER_PUSH_NOTIFICATION is 10101 here
// and 5000 in PlatformClientAction, and OPT_OUT_PUSH_NOTIFICATION_CATEGORY is 10104 here and 5003
// there. The separate namespaces keep the two sets of names from clashing, so qualify a name with
// its enum and don't use a number from one list in the other. The numbers run in blocks with gaps
// between them, such as 10024 to 10101; a new entry needs a number that no other entry has.
CALL_NAMES(SocialAction, SOCIAL_CALLS)
}  // namespace Corvane::Social::Protos
namespace Orvex {
using Corvane::Social::Protos::SocialAction;
}

// Entries name no package, unlike those of the platform's list, because both messages are taken
// from Corvane::Platform::Protos, although the enum itself lives in Corvane::Social::Protos. A
// message from another package would need a further argument in the list and here. Entry 10006
// becomes SocialAction::LIST_FRIENDS with GetFriendsListProto and GetFriendsListOutProto; its
// number isn't used at this point. No entry has a fifth argument, so the last one passed on is
// empty throughout.
#define SOCIAL_CALL(number, name, RequestName, ReplyName, ...)                                           \
    CALL_MESSAGES(SocialAction::name, Corvane::Platform::Protos, RequestName, Corvane::Platform::Protos, \
                  ReplyName, __VA_ARGS__)
// The messages are spelled out because they can't be derived from the operation's name:
// CREATE_INVITE_CODE goes with GetFriendCodeProto, and GET_INBOX with GetInboxV2Proto. Two
// operations may also share a pair, as 10101 and 10102 do, and 10104 uses OptOutProto in both
// directions. Code that has just a message therefore can't tell which operation it belongs to.
// LIST_FRIENDS and LIST_FRIENDS_V2 are separate operations with different messages, so one can't
// stand in for the other.
SOCIAL_CALLS(CALL_NOTHING, SOCIAL_CALL)
#undef SOCIAL_CALL
