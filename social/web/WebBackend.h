#pragma once

#include "rpc/BasePlatformApi.h"
#include "services/social/Answer.h"

namespace Engine {
class Http;
}

namespace Orvex {

// The social app's server. It knows the player by a token, which the game server gives for each request.
class WebBackend : public BasePlatformApi {
public:
    static constexpr const char* kClientId = "hearthlight";
    static constexpr const char* kAddress = "https://hearthlight.orvex.invalid";

    Task<Answer<std::string>> GetWebToken();
    // The reply's text for a status of 200. Neither queries, which carry tokens, nor replies get into the
    // log.
    Task<Answer<std::string>> Get(std::string address);

private:
    Inject<Http> _http;
};

}  // namespace Orvex
