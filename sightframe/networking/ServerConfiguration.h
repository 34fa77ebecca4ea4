#pragma once

#include "sightframe/serialization/BinaryFormat.h"

namespace Sightframe {

struct IPEndPoint {
    std::string Address;
    uint16_t Port = 0;
    std::string ToString() const;
};

// It has no form to travel in: who must send one gets a failure.
template <>
struct Body<IPEndPoint> {
    static std::string_view Name() { return "System.Net.IPEndPoint"; }
    [[noreturn]] static void Write(BinarySerializer&, const IPEndPoint&) { Refuse(); }
    [[noreturn]] static IPEndPoint Read(BinaryDeserializer&) { Refuse(); }
    [[noreturn]] static void Refuse() {
        throw StreamError("There's no item serializer for type IPEndPoint.");
    }
};

// How a session reaches the service between the devices.
struct ServerConfiguration {
    static constexpr int32_t DefaultHeartbeatFrequency = 1000;

    int32_t HeartbeatFrequency = 0;  // milliseconds
    std::optional<IPEndPoint> TCPEndpoint, UPDEndpoint;
    std::optional<std::string> DomainName;  // or an address with its scheme
    bool UseDNS = false;                    // the domain name counts, not the end point
    std::optional<Bytes> ClientMetadata;    // as whom the service knows this device

    // Nobody can make a connection secure yet, so a session refuses to begin with this.
    bool SecureConnection = false;
    std::optional<std::string> ServerPublicKey, ClientPublicKey, ClientSecretKey, AuthToken;

    // The service that the AR kit comes with. Where it runs is a setting.
    static ServerConfiguration ARBE();
    static inline std::string ARBEDomainName = "https://localhost:8084/publickey";
    static inline std::string ARBEServerPublicKey = "Tq8)Lm3[Wz7!Pk2{Rb9=Xn4]Hc6&Vs1*Gd5?Fj0+";
    static constexpr uint16_t TCPPort = 6000, UDPPort = 6666;
    static inline IPEndPoint ARBETCPEndpoint{"127.0.0.1", TCPPort}, ARBEUDPEndpoint{"127.0.0.1", UDPPort};

    // Either kind of address; empty when there is none.
    std::string GetTCPEndpoint() const;
    void GenerateRandomClientId() { ClientMetadata = ToBytes(Guid::New().Bytes()); }

    // To a device that is to use it. Secrets stay here.
    static constexpr std::string_view kName = "Sightframe.Networking.ServerConfiguration";
    static void Fields(auto field, auto& self) {
        Unsent unsent;
        field("AuthToken", unsent);
        field("ClientMetadata", self.ClientMetadata);
        field("ClientPublicKey", self.ClientPublicKey);
        field("ClientSecretKey", unsent);
        field("DomainName", self.DomainName);
        field("HeartbeatFrequency", self.HeartbeatFrequency);
        field("SecureConnection", self.SecureConnection);
        field("ServerPublicKey", self.ServerPublicKey);
        field("TCPEndpoint", self.TCPEndpoint);
        field("UPDEndpoint", self.UPDEndpoint);
        field("UseDNS", self.UseDNS);
    }
};

}  // namespace Sightframe
