/*
 * Gives the social operations their numbers and names, from a single list that ORVEX_NAMED_ENUM
 * expands into both the enum and its Name function. The entries stand in ascending order but leave
 * gaps, for instance between 10024 and 10101. Operations marked DELETED or RESERVED keep their
 * entries, so their numbers still have names and a new entry that reused one would fail to
 * compile. The digit in a RESERVED name does not follow the number: RESERVED_ACTION_2 is 20005 and
 * RESERVED_ACTION_1 is 20009.
 */
#pragma once

#include "rpc/NamedEnum.h"

namespace Corvane::Social::Protos {

// The operation inside a social proxy request.
#define ORVEX_SOCIAL_ACTIONS(X)                  \
    X(UNKNOWN_SOCIAL_ACTION, 0)                  \
    X(SEARCH_PLAYER, 10000)                      \
    X(SEND_FRIEND_INVITE, 10002)                 \
    X(CANCEL_FRIEND_INVITE, 10003)               \
    X(ACCEPT_FRIEND_INVITE, 10004)               \
    X(DECLINE_FRIEND_INVITE, 10005)              \
    X(LIST_FRIENDS, 10006)                       \
    X(LIST_OUTGOING_FRIEND_INVITES, 10007)       \
    X(LIST_INCOMING_FRIEND_INVITES, 10008)       \
    X(REMOVE_FRIEND, 10009)                      \
    X(LIST_FRIEND_STATUS, 10010)                 \
    X(SEND_FACEBOOK_FRIEND_INVITE, 10011)        \
    X(IS_MY_FRIEND, 10012)                       \
    X(CREATE_INVITE_CODE, 10013)                 \
    X(GET_FACEBOOK_FRIEND_LIST, 10014)           \
    X(UPDATE_FACEBOOK_STATUS, 10015)             \
    X(SAVE_PLAYER_SETTINGS, 10016)               \
    X(GET_PLAYER_SETTINGS, 10017)                \
    X(GET_CORVANE_FRIEND_LIST_DELETED, 10018)    \
    X(GET_CORVANE_FRIEND_DETAILS_DELETED, 10019) \
    X(SEND_CORVANE_FRIEND_INVITE_DELETED, 10020) \
    X(SET_ACCOUNT_SETTINGS, 10021)               \
    X(GET_ACCOUNT_SETTINGS, 10022)               \
    X(ADD_FAVORITE_FRIEND, 10023)                \
    X(REMOVE_FAVORITE_FRIEND, 10024)             \
    X(REGISTER_PUSH_NOTIFICATION, 10101)         \
    X(UNREGISTER_PUSH_NOTIFICATION, 10102)       \
    X(UPDATE_NOTIFICATION, 10103)                \
    X(OPT_OUT_PUSH_NOTIFICATION_CATEGORY, 10104) \
    X(GET_INBOX, 10105)                          \
    X(GET_SIGNED_URL, 10201)                     \
    X(SUBMIT_IMAGE, 10202)                       \
    X(GET_PHOTOS, 10203)                         \
    X(DELETE_PHOTO, 10204)                       \
    X(FLAG_PHOTO, 10205)                         \
    X(UPDATE_PROFILE_V2, 20001)                  \
    X(UPDATE_FRIENDSHIP_V2, 20002)               \
    X(GET_PROFILE_V2, 20003)                     \
    X(INVITE_GAME_V2, 20004)                     \
    X(RESERVED_ACTION_2, 20005)                  \
    X(LIST_FRIENDS_V2, 20006)                    \
    X(GET_FRIEND_DETAILS_V2, 20007)              \
    X(GET_CLIENT_FEATURE_FLAGS_V2, 20008)        \
    X(RESERVED_ACTION_1, 20009)                  \
    X(GET_INCOMING_GAME_INVITES_V2, 20010)       \
    X(UPDATE_INCOMING_GAME_INVITE_V2, 20011)     \
    X(DISMISS_OUTGOING_GAME_INVITES_V2, 20012)   \
    X(SYNC_CONTACT_LIST_V2, 20013)               \
    X(SEND_CONTACT_LIST_FRIEND_INVITE_V2, 20014) \
    X(REFER_CONTACT_LIST_FRIEND_V2, 20015)       \
    X(GET_CONTACT_LIST_INFO_V2, 20016)           \
    X(DISMISS_CONTACT_LIST_UPDATE_V2, 20017)     \
    X(NOTIFY_CONTACT_LIST_FRIENDS_V2, 20018)     \
    X(RESERVED_ACTION_6, 20019)                  \
    X(RESERVED_ACTION_7, 20020)                  \
    X(RESERVED_ACTION_3, 20400)                  \
    X(RESERVED_ACTION_4, 20401)                  \
    X(RESERVED_ACTION_5, 20402)
// The enum has int as its fixed underlying type, so any int may be cast to SocialAction, even one
// without an entry. Name(SocialAction(10006)) gives LIST_FRIENDS, whereas 10001 is not listed and
// comes back as the text 10001. The text is made from the entry's own spelling, so renaming an
// entry also changes what Name returns. The list macro must still be defined at this point, which
// is why it is undefined only afterwards.
ORVEX_NAMED_ENUM(SocialAction, ORVEX_SOCIAL_ACTIONS)
#undef ORVEX_SOCIAL_ACTIONS

}  // namespace Corvane::Social::Protos
