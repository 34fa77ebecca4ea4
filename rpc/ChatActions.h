/*
 * Numbers two sets of chat operations and gives each number a readable name. Each list macro goes
 * to ORVEX_NAMED_ENUM, which expands it twice, once for the enumerators and once for the cases of
 * Name, so number and text come from one entry. A new operation needs one more X line and nothing
 * else here.
 */
#pragma once

#include "rpc/NamedEnum.h"

namespace Corvane::Chat::Protos {

// The operation inside a chat proxy request.
#define ORVEX_CHAT_ACTIONS(X)                 \
    X(UNKNOWN_CHAT_ACTION, 0)                 \
    X(POST_PUBLIC_GROUP_MESSAGE, 1)           \
    X(QUERY_PUBLIC_GROUP_MESSAGE, 2)          \
    X(LIST_PUBLIC_GROUP_DETAILS, 11)          \
    X(ADD_BOOKMARKED_CHAT_GROUP, 12)          \
    X(REMOVE_BOOKMARKED_CHAT_GROUP, 13)       \
    X(LIST_BOOKMARKED_CHAT_GROUP, 14)         \
    X(LIST_RECENT_CHAT_GROUP, 15)             \
    X(BLOCK_PLAYER, 31)                       \
    X(UNBLOCK_PLAYER, 32)                     \
    X(GET_BLOCK_LIST, 33)                     \
    X(FLAG_CHAT_MESSAGE, 34)                  \
    X(LIST_INTEGRATION_TEST_PUBLIC_GROUP, 71) \
    X(POST_PRIVATE_GROUP_MESSAGE, 100)        \
    X(QUERY_PRIVATE_GROUP_MESSAGE, 101)       \
    X(LIST_PRIVATE_CHAT_GROUP, 102)           \
    X(LIST_PRIVATE_CHAT_GROUP_DETAILS, 103)   \
    X(ADD_PRIVATE_GROUP_MEMBER, 104)          \
    X(REMOVE_PRIVATE_GROUP_MEMBER, 105)       \
    X(POST_DIRECT_CHAT_MESSAGE, 200)          \
    X(QUERY_DIRECT_CHAT_MESSAGE, 201)         \
    X(LIST_DIRECT_CHANNEL, 202)               \
    X(LIST_DIRECT_CHANNEL_DETAILS, 203)       \
    X(PROXY_CHAT_ACTION, 1000)
// Name(ChatAction(31)) gives BLOCK_PLAYER, while Name(ChatAction(16)) meets no case and gives 16
// as text. Two entries with the same number would not compile, as they become equal case labels.
ORVEX_NAMED_ENUM(ChatAction, ORVEX_CHAT_ACTIONS)
#undef ORVEX_CHAT_ACTIONS

// What the chat service pushes.
#define ORVEX_CHAT_DOWNSTREAM_METHODS(X) \
    X(UNKNOWN_CHAT_DOWNSTREAM_METHOD, 0) \
    X(NOTIFY_CHAT_MESSAGE, 1)
ORVEX_NAMED_ENUM(ChatDownstreamMethod, ORVEX_CHAT_DOWNSTREAM_METHODS)
#undef ORVEX_CHAT_DOWNSTREAM_METHODS

}  // namespace Corvane::Chat::Protos
