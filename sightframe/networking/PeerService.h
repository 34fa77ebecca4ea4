#pragma once

#include "sightframe/networking/ServerConfiguration.h"

namespace Sightframe {

enum class TransportType : uint8_t {
    UnreliableUnordered = 1,
    UnreliableOrdered,
    ReliableUnordered,
    ReliableOrdered
};
constexpr std::string_view WireName(TransportType) { return "Sightframe.Networking.TransportType"; }
constexpr bool IsReliable(TransportType type) { return type >= TransportType::ReliableUnordered; }

// All that a device and the service between the devices say to each other.
struct PeerCall {
    enum Kind : uint8_t {
        // By the device: who sees the real world also says so (State), where its code hangs (Marker), that it
        // sees the host's (Sighting) and where it is (Pose). Some share a map of the place (ARM).
        Join,
        Leave,
        Send,
        Store,
        Marker,
        Sighting,
        StartARM,
        JoinARM,
        LeaveARM,
        // By the service.
        Connected,
        Failed,
        Received,
        Added,
        Removed,
        Updated,
        // By both.
        State,
        Pose,
    };
    friend constexpr std::string_view WireName(Kind) { return "PeerCall+Kind"; }

    Kind kind{};
    uint32_t tag = 0;  // of a message, an error's number, a state; or how a device wants to share
    TransportType transport = TransportType::ReliableOrdered;
    std::vector<Guid> peers;  // whom it is for, or who it is about; for nobody means for all others
    Bytes name;               // of a session, or of a value
    Bytes data;
    Bytes token;       // with which a map is shared
    int64_t time = 0;  // by the service's clock, in milliseconds

    static constexpr std::string_view kName = "PeerCall";
    static void Fields(auto field, auto& self) {
        field("kind", self.kind);
        field("tag", self.tag);
        field("transport", self.transport);
        field("peers", self.peers);
        field("name", self.name);
        field("data", self.data);
        field("token", self.token);
        field("time", self.time);
    }
};

// Brings devices together that join a session of the same name. It stands outside of the game.
class PeerService {
public:
    virtual ~PeerService() = default;
    using Line = std::function<void(PeerCall)>;
    // What the device hears comes on any thread; what it says goes
    // into the line. The device leaves with the line.
    virtual std::shared_ptr<Line> Open(const ServerConfiguration& configuration, Line hear) = 0;
};

}  // namespace Sightframe
