#include "standins/server/Server.h"

#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/platform/ClientUpgrade.pb.h"
#include "runtime/text/Version.h"
#include "standins/server/Actions.h"
#include "standins/server/Identity.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Residents.h"
#include "standins/server/town/MapServer.h"

namespace Orvex::StandIns {
constexpr int64_t kSaveEveryMs = 10000;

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
        *(*_world.MutableState().mutable_accounts())[id].add_identities() = identity;
    }
    _world.Visitors[id].client = &client;
    client.PushSettings(MessageBytes(MapServer::Settings()));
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
    LiveOn(_world);
    Player player(_world, visitor->first);
    Reply reply;
    // Whatever becomes of one action, its neighbours stand: an empty payload reads as a refusal.
    for (const Action& action : batch.actions)
        reply.payloads.push_back(Answer(player, Method(action.method), action.payload).value_or(""));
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
