/*
 * Keeps one table of chat operations and expands it twice, so that the enum and the message types
 * cannot drift apart. The first pass hands the table to CALL_NAMES for ChatAction; the second
 * sends the rows that have messages to CALL_MESSAGES. The second pass writes ChatAction::name, so
 * the enum has to come first. Numbers here overlap those of the game's table (11 occurs in both),
 * so a number means something only together with its enum. Table rows are joined by backslashes,
 * so a // comment inside one would swallow the rows after it.
 */
#pragma once

#include "rpc/Call.h"

// The operation inside a chat proxy request. The last one is that request itself, a call to the game server.
// clang-format off
#define CHAT_CALLS(Name, Call, CallAs)                                                                       \
    Name(0, UNKNOWN_CHAT_ACTION)                                                                             \
    Call(1, POST_PUBLIC_GROUP_MESSAGE, PostPublicMessageRequest, PostPublicMessageResponse)                  \
    Call(2, QUERY_PUBLIC_GROUP_MESSAGE, QueryMessageRequest, QueryMessageResponse)                           \
    Call(11, LIST_PUBLIC_GROUP_DETAILS, ListPublicGroupDetailsRequest, ListPublicGroupDetailsResponse)       \
    Call(12, ADD_BOOKMARKED_CHAT_GROUP, AddBookmarkedChatGroupRequest, AddBookmarkedChatGroupResponse)       \
    Call(13, REMOVE_BOOKMARKED_CHAT_GROUP, RemoveBookmarkedChatGroupRequest, RemoveBookmarkedChatGroupResponse) \
    Call(14, LIST_BOOKMARKED_CHAT_GROUP, ListBookmarkedChatGroupRequest, ListBookmarkedChatGroupResponse)    \
    Call(15, LIST_RECENT_CHAT_GROUP, ListRecentChatGroupRequest, ListRecentChatGroupResponse)                \
    CallAs(31, BLOCK_PLAYER, Corvane::Chat::Moderation::Protos, BlockPlayerRequest, google::protobuf, Empty) \
    CallAs(32, UNBLOCK_PLAYER, Corvane::Chat::Moderation::Protos, UnblockPlayerRequest, google::protobuf, Empty) \
    CallAs(33, GET_BLOCK_LIST, google::protobuf, Empty, Corvane::Chat::Moderation::Protos, GetBlockListResponse) \
    CallAs(34, FLAG_CHAT_MESSAGE, Corvane::Chat::Moderation::Protos, FlagChatMessageRequest, google::protobuf, Empty) \
    Name(71, LIST_INTEGRATION_TEST_PUBLIC_GROUP)                                                             \
    Call(100, POST_PRIVATE_GROUP_MESSAGE, PostPrivateMessageRequest, PostPrivateMessageResponse)             \
    Call(101, QUERY_PRIVATE_GROUP_MESSAGE, QueryMessageRequest, QueryMessageResponse)                        \
    Call(102, LIST_PRIVATE_CHAT_GROUP, ListPrivateChatGroupRequest, ListPrivateChatGroupResponse)            \
    Call(103, LIST_PRIVATE_CHAT_GROUP_DETAILS, ListPrivateGroupDetailsRequest, ListPrivateGroupDetailsResponse) \
    Call(104, ADD_PRIVATE_GROUP_MEMBER, AddPrivateGroupMemberRequest, AddPrivateGroupMemberResponse)         \
    Call(105, REMOVE_PRIVATE_GROUP_MEMBER, RemovePrivateGroupMemberRequest, RemovePrivateGroupMemberResponse) \
    Name(200, POST_DIRECT_CHAT_MESSAGE) Name(201, QUERY_DIRECT_CHAT_MESSAGE) Name(202, LIST_DIRECT_CHANNEL)  \
    Name(203, LIST_DIRECT_CHANNEL_DETAILS)                                                                   \
    Call(1000, PROXY_CHAT_ACTION, ChatProxyRequestProto, ChatProxyResponseProto, kAnyResult)
// clang-format on

namespace Corvane::Chat::Protos {
// CHAT_CALLS is passed by name, without parentheses, so it is not expanded until CALL_NAMES
// applies it. Rows marked Name matter here: they carry a number and a name but no messages.
CALL_NAMES(ChatAction, CHAT_CALLS)

// What the chat service pushes.
NAMED_ENUM(ChatDownstreamMethod, int32_t, UNKNOWN_CHAT_DOWNSTREAM_METHOD = 0, NOTIFY_CHAT_MESSAGE = 1)

}  // namespace Corvane::Chat::Protos
namespace Orvex {
using Corvane::Chat::Protos::ChatAction;
}

// Puts both messages in Corvane::Chat::Protos and drops the number, which the enum already has.
// Whatever follows the reply is passed on: PROXY_CHAT_ACTION adds kAnyResult, while row 1 adds
// nothing and leaves an empty last argument, which CALL_MESSAGES has to accept.
#define CHAT_CALL(number, name, RequestName, ReplyName, ...)                                              \
    CALL_MESSAGES(ChatAction::name, Corvane::Chat::Protos, RequestName, Corvane::Chat::Protos, ReplyName, \
                  __VA_ARGS__)
// For messages from differing packages: the row spells out package and type for each side, so
// BLOCK_PLAYER takes BlockPlayerRequest from the moderation package and is answered by
// google::protobuf::Empty.
#define CHAT_CALL_AS(number, name, ...) CALL_MESSAGES(ChatAction::name, __VA_ARGS__)
// The pairing runs from action to messages and cannot be turned round: actions 2 and 101 both use
// QueryMessageRequest and QueryMessageResponse, and Empty serves several rows. Code that holds
// just a message therefore still needs the ChatAction beside it.
CHAT_CALLS(CALL_NOTHING, CHAT_CALL, CHAT_CALL_AS)
#undef CHAT_CALL
#undef CHAT_CALL_AS
