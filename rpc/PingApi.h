#pragma once

#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"

namespace Orvex {

// A map object as the server has it now or, when it did not tell, as it was known.
struct StaticMapEntityUpdated {
    std::shared_ptr<const Rpc::Entity> Entity;
    std::shared_ptr<const Rpc::Entity> FallbackEntity;
    ResponseTo<Method::GET_MAP_OBJECT_BY_ID> Response;
};

// The user as the platform knows them.
struct PingUser {
    explicit PingUser(std::string_view userInfo);

    std::string Email, UserId, AuthProvider;
    bool IsMinor = true;
};

// Short questions to the server: its time, and what is on the map.
class PingApi : public BasePlatformApi {
public:
    // Sets the game's clock (`Epoch`) from the reply. Once a player is in, that is done every few minutes.
    ResponseTo<Method::GET_SERVER_TIME> GetServerTime();
    ResponseTo<Method::GET_MAP_OBJECT_BY_ID> GetMapObjectById(const std::string& poiId);
    // Also fires StaticMapEntityUpdated, after a failure with the fallback.
    ResponseTo<Method::GET_MAP_OBJECT_BY_ID> GetMapObjectById(
        const std::string& poiId, std::shared_ptr<const Rpc::Entity> fallbackEntity);
    ResponseTo<Method::GET_NEAREST_SETTLEMENT> GetNearestSettlement();
    // For PingUser(reply->user_info())
    ResponseTo<PlatformClientAction::PING> Ping(const char* label = "");

    void OnCreate() override;

private:
    Task<> KeepTime();
    Task<> _keepingTime;
};

}  // namespace Orvex
