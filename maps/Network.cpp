/*
 * Fetches a URL for the tile code through the engine's HTTP service. A network error is logged and
 * not thrown, so callers have to look at success before they use the bytes.
 */
#include "maps/Network.h"

#include "engine/core/Log.h"
#include "engine/net/Http.h"

namespace Corvane::Platform::Maps {

Engine::Task<NetworkResponse> Network::RequestAsync(std::string url) {
    Engine::HttpRequest request(std::move(url));
    request.Timeout(30);
    request.maxReply = 16 << 20;
    Engine::HttpReply reply = co_await _http->Send(std::move(request));
    if (reply.NetworkError()) Engine::Log::Warning("The map's server: " + reply.error);
    co_return NetworkResponse{reply.Success(), std::move(reply.body)};
}

}  // namespace Corvane::Platform::Maps
