#pragma once

#include <string>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Engine {
class Http;
}

namespace Corvane::Platform::Maps {

struct NetworkResponse {
    bool success = false;
    std::string bytes;
};

// Where tiles come from. The game asks the web; a tile server on this machine may stand in for it.
class INetwork {
public:
    virtual ~INetwork() = default;
    virtual Engine::Task<NetworkResponse> RequestAsync(std::string url) = 0;
};

class Network : public Engine::Service, public INetwork {
public:
    Engine::Task<NetworkResponse> RequestAsync(std::string url) override;

private:
    Engine::Inject<Engine::Http> _http;
};

}  // namespace Corvane::Platform::Maps
