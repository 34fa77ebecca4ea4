#pragma once

#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"

namespace Orvex {

// Boxes of resources that friends send each other.
class TradeboxApi : public BasePlatformApi {
public:
    ResponseTo<Method::SEND_TRADE> SendTrade(const std::string& receivingPlayerId,
                                             const std::string& tradeboxId);
    ResponseTo<Method::OPEN_TRADE> OpenTrade(const std::string& sendingPlayerId,
                                             const std::string& tradeboxId);
    // What the player likes to be sent.
    ResponseTo<Method::SET_PREFERRED_RESOURCE> SetPreferredResource(Resource::ResourceType resource);
    // What somebody likes: lumber stands for no choice, or one that isn't known here.
    static Resource::ResourceType WishOf(Resource::ResourceType chosen);
};

}  // namespace Orvex
