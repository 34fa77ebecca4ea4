#include "standins/server/Server.h"

#include "engine/core/Log.h"
#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/platform/ClientUpgrade.pb.h"
#include "protocol/server/World.pb.h"
#include "rpc/Method.h"
#include "rpc/PlatformClientAction.h"
#include "runtime/text/Version.h"
#include "standins/server/Actions.h"
#include "standins/server/Identity.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Residents.h"

namespace Orvex::StandIns {
namespace {

constexpr int64_t kSaveEveryMs = 10000;

std::string NameOf(int32_t action) {
    const auto name = Engine::EnumName(Rpc::Method(action));
    return name.empty() ? Engine::EnumText(PlatformClientAction(action)) : std::string(name);
}

}  // namespace

Server::Server(std::filesystem::path content, std::filesystem::path file, ServerClock clock)
    : _world(std::move(content), std::move(file), std::move(clock)) {}

SignIn Server::LogIn(const Credentials& credentials, GameClient& client) {
    using enum NativeChannelAuthEvent;
    if (!_world.Ready()) return {SessionFailed};
    const Identity identity = ReadIdentity(credentials.provider, credentials.token);
    if (identity.subject().empty()) return {AuthTokenRequestFailed};
    std::string id = FindAccount(_world.State(), identity);
    if (id.empty()) {
        if (!credentials.mayCreateAccount) return {UserNotFound};
        id = _world.NewId();
        *(*_world.State().mutable_accounts())[id].add_identities() = identity;
    }
    _world.Visitors[id].client = &client;
    return {GotAuthToken, id};
}

void Server::LogOut(std::string_view account) {
    if (const auto visitor = _world.Visitors.find(account); visitor != _world.Visitors.end())
        _world.Visitors.erase(visitor);
    _world.Save();
}

Reply Server::Handle(const Batch& batch) {
    const auto visitor = _world.Visitors.find(batch.account);
    if (visitor == _world.Visitors.end()) return {RpcStatus::UnauthorizedError};
    Account& account = (*_world.State().mutable_accounts())[visitor->first];
    Player player(_world, visitor->first, account, visitor->second.client, visitor->second.view);

    LiveOn(_world);
    Reply reply;
    for (const Action& action : batch.actions) {
        const ActionRow* row = nullptr;
        for (const Actions& actions : {AccountActions(), CatalogActions(), MapActions()})
            if (!row) row = FindAction(actions, action.method);
        for (const Actions& actions :
             {PlayerActions(), CardRules(), SettlementRules(), PeopleRules(), SocialRules(), SeasonRules()})
            if (!row && account.has_player()) row = FindAction(actions, action.method);
        // Whatever becomes of one action, its neighbours stand: an empty payload reads as a refusal.
        std::optional<std::string> payload;
        if (row) payload = row->answer(player, action.payload);
        if (!payload)
            Engine::Log::Error(
                "The game server " + std::string(row ? "cannot read the request of " : "has no answer to ") +
                NameOf(action.method) + (account.has_player() ? "" : " of somebody without a player"));
        reply.payloads.push_back(std::move(payload).value_or(""));
    }
    if (_world.Now() >= _nextSave) {
        _world.Save();
        _nextSave = _world.Now() + kSaveEveryMs;
    }
    return reply;
}

std::vector<Sighting> Server::Look(std::string_view account, const ViewPoint& view) {
    const auto visitor = _world.Visitors.find(account);
    if (visitor == _world.Visitors.end()) return {};
    visitor->second.view = view;
    Populate(_world, view);
    std::vector<Sighting> seen;
    for (const auto& [id, entry] : _world.State().map_objects())
        if (DistanceM(view, entry.place()) < view.mapAreaRadiusM)
            seen.push_back({id, static_cast<uint64_t>(entry.changed())});
    return seen;
}

std::optional<std::string> Server::MapObject(std::string_view, std::string_view guid) {
    const auto& objects = _world.State().map_objects();
    const auto found = objects.find(std::string(guid));
    if (found == objects.end()) return {};
    return MessageBytes(found->second.object());
}

std::string Server::ClientUpgrade(std::string_view request) const {
    Corvane::Platform::Rpc::ClientUpgradeRequestProto client;
    Corvane::Platform::Rpc::ClientUpgradeResponseProto reply;
    ParseMessage(request, client);
    const auto version = Version::Parse(client.version());
    reply.set_needs_upgrade(
        !version || IsOutdated(*version, _world.Settings<Gmt::GamePropertiesProto>().version_number()));
    return MessageBytes(reply);
}

}  // namespace Orvex::StandIns
