#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Engine {
class Device;
class Http;
}  // namespace Engine

namespace Orvex {

struct ServerAddress;

// Asks the server whether it still accepts this version of the client.
class VersionCheckService : public Service {
public:
    enum class Result { UpToDate, OutOfDate, InvalidParams, WwwFailure, Forbidden };

    // Without a number of seconds it takes as long as the network wants.
    Task<Result> RunVersionCheck(double forceTimeout = 0);

private:
    Inject<Http> _http;
    Inject<Device> _device;
    Inject<ServerAddress> _server;
};

}  // namespace Orvex
