/*
 * Serves clients from one GameWorld. LogIn finds or makes an account and leaves a visitor with its
 * client and view; Handle and Look look that visitor up and give an error or an empty list without
 * one, while MapObject needs only the account. Handle and Look also call GoOn, so residents act
 * and the regular save happens as a by-product of requests. LogOut drops the visitor and saves at
 * once.
 */
#include "standins/server/Server.h"

#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/platform/ClientUpgrade.pb.h"
#include "runtime/text/Version.h"
#include "standins/server/Actions.h"
#include "standins/server/Identity.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Residents.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {

Server::Server(std::filesystem::path content, std::filesystem::path file, ServerClock clock)
    : _world(std::move(content), std::move(file), std::move(clock)) {}

SignIn Server::LogIn(const Credentials& credentials, GameClient& client) {
    using enum NativeChannelAuthEvent;
    if (!_world.Ready()) return {SessionFailed};
    // Tested before the token is read, so a forced refusal leaves neither an account nor a visitor
    // behind.
    if (verdict != GotAuthToken) return {verdict};
    const Identity identity = ReadIdentity(credentials.provider, credentials.token);
    if (identity.subject().empty()) return {AuthTokenRequestFailed};
    std::string id = FindAccount(_world.State(), identity);
    if (id.empty()) {
        if (!credentials.mayCreateAccount) return {UserNotFound};
        id = _world.NewId();
        *(*_world.MutableState().mutable_accounts())[id].add_identities() = identity;
    }
    // Signing in again without a LogOut swaps the client but keeps a view that is already
    // somewhere. After a LogOut the visitor is new and starts from the view in the credentials.
    auto& visitor = _world.Visitors[id];
    visitor.client = &client;
    if (!IsSomewhere(visitor.view)) visitor.view = credentials.from;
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
    GoOn();
    Player player(_world, visitor->first);
    Reply reply;
    // Whatever becomes of one action, its neighbours stand: an empty payload reads as a refusal.
    for (const Action& action : batch.actions) {
        const bool isRefused = refused.contains(action.method);
        reply.payloads.push_back(
            isRefused ? "" : Answer(player, Method(action.method), action.payload).value_or(""));
        // Cleared only after Answer has run, so the action has had its effect though the client
        // hears nothing of it. A refused action never reaches Answer.
        if (unanswered.contains(action.method)) reply.payloads.back().clear();
    }
    return reply;
}

void Server::GoOn() {
    constexpr int64_t kSaveEveryMs = 10000;
    LiveOn(_world);
    // _nextSave begins at 0, so the first call saves. A save at 25000 ms sets it to 35000, and
    // until then calls only let residents act.
    if (_world.Now() < _nextSave) return;
    _world.Save();
    _nextSave = _world.Now() + kSaveEveryMs;
}

std::vector<Sighting> Server::Look(std::string_view account, const ViewPoint& view) {
    const auto visitor = _world.Visitors.find(account);
    if (visitor == _world.Visitors.end()) return {};
    visitor->second.view = view;
    Populate(_world, view);
    GoOn();
    std::vector<Sighting> seen;
    const auto see = [&](const std::string& id, const StandIns::MapObject& object) {
        if (DistanceM(view, object.place()) < view.mapAreaRadiusM)
            seen.push_back({id, static_cast<uint64_t>(object.changed())});
    };
    for (const auto& [id, object] : _world.State().map_objects())
        if (!std::ranges::count(object.taken_by(), account)) see(id, object);
    // Own places come from the inventory and not from map_objects, hence a second pass. LogIn
    // makes the account before the visitor, so at() finds it.
    for (const auto& object : OwnPlaces(_world.State().accounts().at(visitor->first)))
        see(object.object().id(), object);
    return seen;
}

std::optional<std::string> Server::MapObject(std::string_view account, std::string_view guid) {
    if (const auto* object = _world.Place(std::string(guid))) {
        // Taken objects are hidden per account: others who haven't taken this one still get it.
        if (std::ranges::count(object->taken_by(), account)) return {};
        return MessageBytes(object->object());
    }
    const auto owner = _world.State().accounts().find(std::string(account));
    if (owner == _world.State().accounts().end()) return {};
    const auto own = FindOwnPlace(owner->second, guid);
    return own ? std::optional(MessageBytes(own->object())) : std::nullopt;
}

std::string Server::ClientUpgrade(std::string_view request) const {
    Corvane::Platform::Rpc::ClientUpgradeRequestProto client;
    Corvane::Platform::Rpc::ClientUpgradeResponseProto reply;
    ParseMessage(request, client);
    const auto version = Version::Parse(client.version());
    // A version that can't be parsed counts as outdated.
    reply.set_needs_upgrade(
        !version || IsOutdated(*version, _world.Settings<Gmt::GamePropertiesProto>().version_number()));
    return MessageBytes(reply);
}

}  // namespace Orvex::StandIns
