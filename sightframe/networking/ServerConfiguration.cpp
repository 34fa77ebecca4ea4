/*
 * Writes a session's network settings as text: the domain name if DNS is on, else the TCP end
 * point, or nothing without one.
 */
#include "sightframe/networking/ServerConfiguration.h"

namespace Sightframe {

std::string IPEndPoint::ToString() const {
    // IPv6 addresses contain colons themselves, hence the brackets: ::1 with port 6000 becomes
    // [::1]:6000.
    const bool v6 = Address.find(':') != std::string::npos;
    return (v6 ? "[" + Address + "]" : Address) + ":" + std::to_string(Port);
}

ServerConfiguration ServerConfiguration::ARBE() {
    return {.HeartbeatFrequency = DefaultHeartbeatFrequency, .DomainName = ARBEDomainName, .UseDNS = true};
}

std::string ServerConfiguration::GetTCPEndpoint() const {
    if (UseDNS) return DomainName.value_or("");
    return TCPEndpoint ? TCPEndpoint->ToString() : "";
}

}  // namespace Sightframe
