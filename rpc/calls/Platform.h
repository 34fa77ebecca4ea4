/*
 * Lists the platform's calls once, as a macro, and expands that list twice: first into the names
 * of PlatformClientAction, then into the ties between a name and its request and reply messages. A
 * Name entry has just a number and a name; a Call entry adds a package, two message types and
 * sometimes a last argument such as R::MORE_RESULTS. The names have to come first, because the
 * second expansion refers to them. A line comment inside the list would swallow the rest of it,
 * since the backslashes join its lines before comments are removed.
 */
#pragma once

#include "rpc/Call.h"

// What the maker's platform behind the game server can be asked.
// clang-format off
#define PLATFORM_CALLS(Name, Call, ...)                                                                      \
    Name(0, UNKNOWN_PLATFORM_CLIENT_ACTION) Name(5000, REGISTER_PUSH_NOTIFICATION)                           \
    Name(5001, UNREGISTER_PUSH_NOTIFICATION) Name(5002, UPDATE_NOTIFICATION_STATUS)                          \
    Name(5003, OPT_OUT_PUSH_NOTIFICATION_CATEGORY)                                                           \
    Call(5004, DOWNLOAD_GAME_MASTER_TEMPLATES, Corvane::Platform::GameMaster, DownloadGmTemplatesRequestProto, DownloadGmTemplatesResponseProto, R::MORE_RESULTS) \
    Call(5005, GET_INVENTORY, Corvane::Platform::Inventory, GetInventoryProto, GetInventoryResponseProto)    \
    Name(5006, REDEEM_PASSCODE)                                                                              \
    Call(5007, PING, Corvane::Platform::Protos, PingRequestProto, PingResponseProto)                         \
    Call(5008, ADD_LOGIN_ACTION, Corvane::Platform::Protos, AddLoginActionProto, AddLoginActionOutProto)     \
    Call(5009, REMOVE_LOGIN_ACTION, Corvane::Platform::Protos, RemoveLoginActionProto, RemoveLoginActionOutProto) \
    Call(5010, LIST_LOGIN_ACTION, Corvane::Platform::Protos, AddLoginActionProto, ListLoginActionOutProto, kAnyResult) \
    Name(5011, ADD_NEW_POI)                                                                                  \
    Call(5012, PROXY_SOCIAL_ACTION, Com::Corvaneproject::Platform, ProxyRequestProto, ProxyResponseProto, R::COMPLETED_AND_REASSIGNED) \
    Name(5013, DEPRECATED_CLIENT_TELEMETRY) Name(5014, GET_AVAILABLE_SUBMISSIONS)                            \
    Name(5015, GET_SIGNED_URL_FOR_PHOTO_UPLOAD) Name(5016, REPLACE_LOGIN_ACTION)                             \
    Name(5017, PROXY_SOCIAL_SIDE_CHANNEL_ACTION)                                                             \
    Call(5018, COLLECT_CLIENT_TELEMETRY, Corvane::Platform::Analytics::Telemetry, ClientTelemetryBatchProto, ClientTelemetrySettingsRequestProto, kAnyResult) \
    Name(5024, UPDATE_FITNESS_METRICS) Name(5025, GET_FITNESS_REPORT)                                        \
    Call(5026, GET_CLIENT_TELEMETRY_SETTINGS, Corvane::Platform::Analytics::Telemetry, ClientTelemetrySettingsRequestProto, ClientTelemetryClientSettingsProto, kAnyResult) \
    Name(5027, PING_ASYNC) Name(5028, REGISTER_BACKGROUND_SERVICE) Name(5029, GET_CLIENT_BGMODE_SETTINGS)    \
    Name(5030, PING_DOWNSTREAM) Name(5033, REQUEST_GEOFENCE_UPDATES) Name(5034, UPDATE_PLAYER_LOCATION)      \
    Name(5035, GENERATE_GMAP_SIGNED_URL) Name(5036, GET_GMAP_SETTINGS) Name(5038, ADD_NEW_ROUTE)             \
    Call(5039, GET_OUTSTANDING_WARNINGS, Corvane::Platform::Actions, GetOutstandingWarningsRequestProto, GetOutstandingWarningsResponseProto) \
    Call(5040, ACKNOWLEDGE_WARNINGS, Corvane::Platform::Actions, AcknowledgeWarningsRequestProto, AcknowledgeWarningsResponseProto) \
    Name(5041, SUBMIT_POI_IMAGE) Name(5042, SUBMIT_POI_TEXT_METADATA_UPDATE)                                 \
    Name(5043, SUBMIT_POI_LOCATION_UPDATE) Name(5044, SUBMIT_POI_TAKEDOWN_REQUEST)                           \
    Call(5045, GET_WEB_TOKEN_ACTION, Corvane::Platform::Internal::Protos, GetWebTokenActionProto, GetWebTokenActionOutProto) \
    Name(5046, GET_PACEWELL_SETTINGS) Name(5047, UPDATE_PACEWELL_SETTINGS)                                   \
    Call(5100, GET_WALLET, Corvane::Platform::Wallet, GetWalletRequestProto, GetWalletResponseProto)
// clang-format on

namespace Corvane::Platform::Protos {
// The list is handed over by its bare name, so that CALL_NAMES can expand it with macros of its
// own. Entries carry their numbers themselves: the gap between 5018 and 5024 shifts nothing, and a
// new entry doesn't renumber its neighbours.
CALL_NAMES(PlatformClientAction, PLATFORM_CALLS)
}  // namespace Corvane::Platform::Protos
namespace Orvex {
using Corvane::Platform::Protos::PlatformClientAction;
}

// The package is passed twice, once for the request and once for the reply. Entry 5012 hands on
// R::COMPLETED_AND_REASSIGNED as its last argument; entry 5007 has none, which leaves that
// argument empty.
#define PLATFORM_CALL(number, name, Package, RequestName, ReplyName, ...) \
    CALL_MESSAGES(PlatformClientAction::name, Package, RequestName, Package, ReplyName, __VA_ARGS__)
// A message type doesn't identify a call: AddLoginActionProto is the request of both 5008 and
// 5010, and ClientTelemetrySettingsRequestProto is the reply of 5018 but the request of 5026.
PLATFORM_CALLS(CALL_NOTHING, PLATFORM_CALL)
#undef PLATFORM_CALL
