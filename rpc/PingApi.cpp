/*
 * Asks the server short questions and passes the answers on. Once the player is signed in, a
 * background task keeps the game's clock in step with the server by calling GetServerTime again
 * and again. Map object lookups can also fire a signal with the best entity known, and PingUser
 * takes apart the user text of a ping reply.
 */
#include "rpc/PingApi.h"

#include "engine/core/FrameLoop.h"
#include "engine/text/Culture.h"
#include "protocol/platform/Ping.pb.h"
#include "protocol/player/SettingsRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/RpcSignals.h"
#include "runtime/Epoch.h"
#include "runtime/math/Random.h"

namespace Orvex {

void PingApi::OnCreate() {
    On<MimeoAuthReadySignal>([this] {
        // The signal may come more than once; a second loop would double the requests.
        if (!_keepingTime.Running()) _keepingTime = KeepTime();
    });
}

Task<> PingApi::KeepTime() {
    constexpr int kShortest = 120, kLongest = 600;  // seconds
    // The first pause is 10 seconds, later ones are random. The next pause starts only when the
    // request has been awaited, so requests of this loop do not overlap.
    for (int pause = 10;; pause = OrvRandom::Range(kShortest, kLongest)) {
        co_await Seconds(pause);
        Log("Server Time Refresh after " + std::to_string(pause) + "s");
        co_await GetServerTime();
    }
}

ResponseTo<Method::GET_SERVER_TIME> PingApi::GetServerTime() {
    return Call<Method::GET_SERVER_TIME>().Then([](const auto& response) {
        // After a failure the clock stays as it was.
        if (response.Success()) Utils::Epoch::SetServerTime(response->server_time_gmt());
    });
}

ResponseTo<Method::GET_MAP_OBJECT_BY_ID> PingApi::GetMapObjectById(const std::string& poiId) {
    return Call<Method::GET_MAP_OBJECT_BY_ID>([&](auto& request) { request.set_poi_id(poiId); });
}

ResponseTo<Method::GET_MAP_OBJECT_BY_ID> PingApi::GetMapObjectById(
    const std::string& poiId, std::shared_ptr<const Rpc::Entity> fallbackEntity) {
    // The id and the fallback are captured by value, since the reply arrives after this method has
    // returned.
    return GetMapObjectById(poiId).Then(*this, [poiId, fallbackEntity](PingApi& self, const auto& response) {
        const auto entity = std::make_shared<Rpc::Entity>();
        entity->set_id(poiId);
        if (response->has_static_map_entity())
            *entity->mutable_static_object() = response->static_map_entity();
        else if (fallbackEntity && fallbackEntity->has_static_object())
            *entity->mutable_static_object() = fallbackEntity->static_object();
        // Fires whatever the reply was. With neither a reply entity nor a fallback object, the
        // entity carries just its id.
        self.Fire(StaticMapEntityUpdated{entity, fallbackEntity, response});
    });
}

ResponseTo<Method::GET_NEAREST_SETTLEMENT> PingApi::GetNearestSettlement() {
    return Call<Method::GET_NEAREST_SETTLEMENT>({.RetryDelayMs = RpcManager::NoRetry, .TimeoutMs = 30000});
}

ResponseTo<PlatformClientAction::PING> PingApi::Ping(const char* label) {
    return Call<PlatformClientAction::PING>({.RetryDelayMs = 1, .Unbatched = true, .Label = label});
}

// "User{email=...,userId=...,audiences=...,authProvider=...,isMinor=...}"; the names are not looked at.
PingUser::PingUser(std::string_view userInfo) {
    std::string isMinor, audiences;
    // Values are told apart by position alone, so this order must match that of the text.
    for (std::string* value : {&Email, &UserId, &audiences, &AuthProvider, &isMinor}) {
        std::string_view part = userInfo.substr(0, userInfo.find(','));
        // Drops the part and its comma; the last part has no comma, hence the limit.
        userInfo.remove_prefix(std::min(part.size() + 1, userInfo.size()));
        // Skips past the equals sign. A part without one ends up empty, and for an empty part the
        // size wraps round and adding 1 gives 0, so nothing is removed. From "isMinor=false}" this
        // leaves "false}", and the next line cuts the brace.
        part.remove_prefix(std::min(part.find('='), part.size() - 1) + 1);
        *value = part.substr(0, part.find_first_of("=}"));
    }
    // Anything but false counts as a minor, also a missing value.
    IsMinor = Engine::ToLower(isMinor) != "false";
}

}  // namespace Orvex
