/*
 * Answers the requests about a player's account: creating the player, linking and unlinking
 * logins, notification choices, warnings, telemetry and the ping. The handlers work on
 * player.Account, which holds the list of identities and, once created, the player record, and
 * AccountActions offers them as a table of rows keyed by action. PassOn is a second dispatcher
 * inside that table: it unpacks a request meant for the social service, looks up its row and wraps
 * the result. The login handlers and Ping depend on each other, since Ping reads the first
 * identity and RemoveLogin never removes the last one.
 */
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/platform/Ping.pb.h"
#include "protocol/platform/Proxy.pb.h"
#include "protocol/platform/Warnings.pb.h"
#include "protocol/platform/WebToken.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/server/World.pb.h"
#include "rpc/Method.h"
#include "rpc/PlatformClientAction.h"
#include "rpc/SocialActions.h"
#include "standins/server/Actions.h"
#include "standins/server/Identity.h"

namespace Orvex::StandIns {
namespace {

using namespace Com::Corvaneproject::Platform;
using namespace Corvane::Platform::Actions;
using namespace Corvane::Platform::Internal::Protos;
using namespace Corvane::Platform::Protos;
using namespace Inventory;
using namespace Rpc;

// Returns false when the account has no player and the request doesn't ask for one. Otherwise a
// missing player is created first, and then new and old players take the same path through the
// rest.
bool GetOrCreatePlayer(Player& player, const GetOrCreatePlayerRequestProto& request,
                       GetOrCreatePlayerResponseProto& reply) {
    if (!player.Account.has_player()) {
        if (!request.create_if_needed()) return false;
        auto& record = *player.Account.mutable_player();
        record.set_player_id(player.Id);
        record.set_nickname("Explorer " + player.Id);
        record.set_creation_time_ms(player.World.Now());
        player.StartAnew();
        reply.set_was_created(true);
    }
    // The reference is to the copy in the reply, not to the record in the account. Level,
    // distance, avatar and the like are thus filled in afresh from the player's items on each call
    // and never stored in the account. This comes after StartAnew, so a new player's first reply
    // already shows the state it left.
    auto& record = *reply.mutable_player() = player.Account.player();
    record.set_level(player.Stats().level());
    record.set_lifetime_meters(player.Stats().total_distance_walked());
    record.set_preferred_resource(player.Stats().preferred_resource());
    // Find gives null for a player without such an item, and the field then stays unset in the
    // reply.
    if (const auto* avatar = player.Find<AvatarProto>()) *record.mutable_avatar() = *avatar;
    if (const auto* banner = player.Find<Badge::BannerProto>()) *record.mutable_banner() = *banner;
    for (const auto* status : player.All<AchievementStatusProto>())
        *record.add_achievement_statuses() = *status;
    for (const auto* unlock : player.All<ClientUiUnlockInventoryProto>())
        record.add_client_ui_unlocks(unlock->id());
    reply.set_lat_degrees(player.View.latitudeDeg);
    reply.set_lon_degrees(player.View.longitudeDeg);
    return true;
}

// Needs an account with at least one identity, because it reads the first without checking. The
// return value is the caller's own, sent back unchanged.
void Ping(Player& player, const PingRequestProto& request, PingResponseProto& reply) {
    const Identity& identity = player.Account.identities(0);
    reply.set_user_info("User{email=" + identity.email() + ",userId=" + player.Id +
                        ",audiences=,authProvider=" + identity.provider() +
                        ",isMinor=" + (identity.provider() == "super_awesome" ? "true" : "false") + "}");
    reply.set_server_info("local");
    reply.set_return_value(request.return_value());
}

// Fills the login list of whichever reply has one; the handlers for listing, adding and removing
// share it.
template <class Reply>
void ListLogins(const Player& player, Reply& reply) {
    for (const Identity& identity : player.Account.identities()) {
        auto& detail = *reply.add_login_detail();
        detail.set_auth_provider_id(identity.provider());
        detail.set_email(identity.email());
    }
}

// The list action arrives with the same request type as adding a login, but nothing in it is read.
bool ListLogins(Player& player, const AddLoginActionProto&, ListLoginActionOutProto& reply) {
    ListLogins(player, reply);
    return true;
}

// A login is linked only if ReadIdentity finds a subject in it and FindAccount knows no account
// that has it. A login the player has already linked therefore counts as taken too, if FindAccount
// sees this account.
bool AddLogin(Player& player, const AddLoginActionProto& request, AddLoginActionOutProto& reply) {
    const Identity identity = ReadIdentity(request.auth_provider_id(), request.inner_message());
    if (identity.subject().empty())
        reply.set_status(reply.AUTH_FAILURE);
    else if (!FindAccount(player.World.State(), identity).empty())
        reply.set_status(reply.LOGIN_TAKEN);
    else
        *player.Account.add_identities() = identity;
    // The list is sent after a refusal as well, and then shows the logins unchanged. The status is
    // set only on failure, so zero means success.
    ListLogins(player, reply);
    return !reply.status();
}

bool RemoveLogin(Player& player, const RemoveLoginActionProto& request, RemoveLoginActionOutProto& reply) {
    auto& identities = *player.Account.mutable_identities();
    // The request names just a provider, so with two logins of the same provider the first one in
    // the list goes.
    const auto removed = std::find_if(identities.begin(), identities.end(), [&](const Identity& identity) {
        return identity.provider() == request.auth_provider_id();
    });
    // Of two logins one can go; the remaining one is then refused, as the account would be left
    // without an identity. The second test also keeps the end iterator away from erase.
    if (identities.size() < 2 || removed == identities.end())
        reply.set_status(reply.LOGIN_NOT_REMOVABLE);
    else
        identities.erase(removed);
    ListLogins(player, reply);
    return !reply.status();
}

GetWebTokenActionOutProto::Status GetWebToken(Player& player, const GetWebTokenActionProto& request,
                                              GetWebTokenActionOutProto& reply) {
    // A token needs a client to belong to. It is made of the client's id and a new id from the
    // world, and isn't kept here.
    if (request.client_id().empty()) return reply.ERROR_UNKNOWN;
    reply.set_access_token(request.client_id() + "-" + player.World.NewId());
    return reply.SUCCESS;
}

void GetWarnings(Player&, const GetOutstandingWarningsRequestProto&, GetOutstandingWarningsResponseProto&) {}

bool AcknowledgeWarnings(Player&, const AcknowledgeWarningsRequestProto&, AcknowledgeWarningsResponseProto&) {
    return true;
}

// Replaces the whole list instead of adding to it: refusing A and then, in another request, B
// leaves only B refused.
void RefuseNotifications(Player& player, const OptOutProto& request, OptOutProto&) {
    *player.Account.mutable_refused_notifications() = request.categories();
}

// Nobody sends notes to players who are away.
PushNotificationRegistryOutProto::Result RegisterDevice(Player&, const PushNotificationRegistryProto&,
                                                        PushNotificationRegistryOutProto& reply) {
    // Serves registering and unregistering alike, since no device is remembered in either case.
    return reply.SUCCESS;
}

// Nobody reads telemetry here. The empty reply to clients that ask for its settings tells them to send none.
std::optional<std::string> IgnoreTelemetry(Player&, std::string_view) { return ""; }

// Actions that the game server passes on to the players' social service.
constexpr ActionRow kSocialActions[] = {
    {SocialAction::REGISTER_PUSH_NOTIFICATION, Answer<RegisterDevice>},
    {SocialAction::UNREGISTER_PUSH_NOTIFICATION, Answer<RegisterDevice>},
    {SocialAction::OPT_OUT_PUSH_NOTIFICATION_CATEGORY, Answer<RefuseNotifications>},
};

ProxyResponseProto::Status PassOn(Player& player, const ProxyRequestProto& request,
                                  ProxyResponseProto& reply) {
    // The rows of this file come first, so they win over a row for the same action in SocialRules.
    // The conversion to SocialAction matters: it marks the id as one of the social service, whose
    // numbers overlap with those of the game's own methods.
    const ActionRow* action = FindAction(kSocialActions, SocialAction(request.action()));
    if (!action) action = FindAction(SocialRules(), SocialAction(request.action()));
    if (!action) return reply.ACTION_NOT_FOUND;
    // No payload means that the inner request couldn't be read. That fails the inner action alone:
    // the proxy still sends a reply, with BAD_REQUEST as its status.
    auto payload = action->answer(player, request.payload());
    if (!payload) return reply.BAD_REQUEST;
    reply.set_payload(std::move(*payload));
    return reply.COMPLETED;
}

}  // namespace

Actions AccountActions() {
    // Static because the returned span only points to the rows. The cast picks the plain
    // ListLogins from its overloads, as the template has the same name.
    static constexpr ActionRow kRows[] = {
        {Method::GET_OR_CREATE_PLAYER, Answer<GetOrCreatePlayer>},
        {PlatformClientAction::PING, Answer<Ping>},
        {PlatformClientAction::ADD_LOGIN_ACTION, Answer<AddLogin>},
        {PlatformClientAction::REMOVE_LOGIN_ACTION, Answer<RemoveLogin>},
        {PlatformClientAction::LIST_LOGIN_ACTION,
         Answer<static_cast<bool (*)(Player&, const AddLoginActionProto&, ListLoginActionOutProto&)>(
             ListLogins)>},
        {PlatformClientAction::GET_WEB_TOKEN_ACTION, Answer<GetWebToken>},
        {PlatformClientAction::GET_OUTSTANDING_WARNINGS, Answer<GetWarnings>},
        {PlatformClientAction::ACKNOWLEDGE_WARNINGS, Answer<AcknowledgeWarnings>},
        {PlatformClientAction::PROXY_SOCIAL_ACTION, Answer<PassOn>},
        {PlatformClientAction::COLLECT_CLIENT_TELEMETRY, IgnoreTelemetry},
        {PlatformClientAction::GET_CLIENT_TELEMETRY_SETTINGS, IgnoreTelemetry},
    };
    return kRows;
}

}  // namespace Orvex::StandIns
