#pragma once

#include <string>

#include "platform/plugin/N2Api.h"

namespace Engine {
class Container;
}

namespace Orvex {

// Where the game server's platform answers: a host name with the path "/plfe".
struct ServerAddress {
    explicit ServerAddress(std::string host) : Host(std::move(host)) {}
    // The first part of the host name.
    std::string Prefix() const { return Host.substr(0, Host.find('.')); }
    std::string Host;
};

// Starts the platform plugin and binds, in that scope, it and all that calls to the server need.
void InstallMimeo(Engine::Container& scope, Corvane::Platform::Mimeo::GetN2Api getApi,
                  std::string serverHost);

}  // namespace Orvex
