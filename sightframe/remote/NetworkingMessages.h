#pragma once

#include "sightframe/networking/ServerConfiguration.h"
#include "sightframe/remote/Message.h"

// What desk and phone tell each other about a session with
// other devices. All but the first are combined with its stage.
namespace Sightframe {

// --- By the desk
struct NetworkingInitMessage {
    SIGHTFRAME_MESSAGE(NetworkingInitMessage, "ffa11a9f-ad5d-49d0-8f38-766a0c5caf91");
    ServerConfiguration Configuration = ServerConfiguration::ARBE();
    Guid StageIdentifier;
    static void Fields(auto field, auto& self) {
        field("Configuration", self.Configuration);
        field("StageIdentifier", self.StageIdentifier);
    }
};
struct NetworkingJoinMessage {
    SIGHTFRAME_MESSAGE(NetworkingJoinMessage, "dc0b20d4-08b1-4d6b-9039-1a37f0b062fd");
    Bytes Metadata;
    static void Fields(auto field, auto& self) { field("Metadata", self.Metadata); }
};
struct NetworkingLeaveMessage {
    SIGHTFRAME_MESSAGE(NetworkingLeaveMessage, "dc0b20d4-08b1-4d6b-9039-1a37f0b062fe");
    std::optional<Bytes> Metadata;
    static void Fields(auto field, auto& self) { field("Metadata", self.Metadata); }
};
struct NetworkingDestroyMessage {
    SIGHTFRAME_MESSAGE(NetworkingDestroyMessage, "5fb6ceb9-56aa-4057-ad2f-4a3ebc5a5836");
    static void Fields(auto, auto&) {}
};
struct NetworkingSendDataToPeersMessage {
    SIGHTFRAME_MESSAGE(NetworkingSendDataToPeersMessage, "52c251b0-afb9-4e4d-ac31-b75cabec02f2");
    Bytes Data;
    std::vector<Guid> Peers;  // all when there are none
    bool SendToSelf = true;
    uint32_t Tag = 0;
    uint8_t TransportType = 0;
    static void Fields(auto field, auto& self) {
        field("Data", self.Data);
        field("Peers", self.Peers);
        field("SendToSelf", self.SendToSelf);
        field("Tag", self.Tag);
        field("TransportType", self.TransportType);
    }
};
struct NetworkingStorePersistentKeyValueMessage {
    SIGHTFRAME_MESSAGE(NetworkingStorePersistentKeyValueMessage, "5fb6ceb9-57aa-4057-ad2f-4a3ebc5a5836");
    Bytes Key, Value;
    static void Fields(auto field, auto& self) {
        field("Key", self.Key);
        field("Value", self.Value);
    }
};

// --- By the phone
struct NetworkingDidConnectMessage {
    SIGHTFRAME_MESSAGE(NetworkingDidConnectMessage, "4dae7981-fb53-499b-8e36-45072d00bcb5");
    Guid HostIdentifier, SelfIdentifier;
    static void Fields(auto field, auto& self) {
        field("HostIdentifier", self.HostIdentifier);
        field("SelfIdentifier", self.SelfIdentifier);
    }
};
struct NetworkingConnectionDidFailWithErrorMessage {
    SIGHTFRAME_MESSAGE(NetworkingConnectionDidFailWithErrorMessage, "8abf4e4f-041d-4cea-b898-8018aedada87");
    uint32_t ErrorCode = 0;
    static void Fields(auto field, auto& self) { field("ErrorCode", self.ErrorCode); }
};
struct NetworkingWillDisconnectMessage {
    SIGHTFRAME_MESSAGE(NetworkingWillDisconnectMessage, "8437924b-728e-40b7-bc04-f16628716a53");
    static void Fields(auto, auto&) {}
};
struct NetworkingDidReceiveDataFromPeerMessage {
    SIGHTFRAME_MESSAGE(NetworkingDidReceiveDataFromPeerMessage, "c91b6ce0-3922-4ac7-a269-0c60e974e4db");
    Bytes Data;
    Guid PeerIdentifier;
    uint32_t Tag = 0;
    uint8_t TransportType = 0;
    static void Fields(auto field, auto& self) {
        field("Data", self.Data);
        field("PeerIdentifier", self.PeerIdentifier);
        field("Tag", self.Tag);
        field("TransportType", self.TransportType);
    }
};
struct NetworkingDidAddPeerMessage {
    SIGHTFRAME_MESSAGE(NetworkingDidAddPeerMessage, "e2abdcb8-0a74-4081-a716-75fec0e55e9c");
    Guid PeerIdentifier;
    static void Fields(auto field, auto& self) { field("PeerIdentifier", self.PeerIdentifier); }
};
struct NetworkingDidRemovePeerMessage {
    SIGHTFRAME_MESSAGE(NetworkingDidRemovePeerMessage, "34b6a435-f9ed-420a-b2e3-6e866a52efe6");
    Guid PeerIdentifier;
    static void Fields(auto field, auto& self) { field("PeerIdentifier", self.PeerIdentifier); }
};
struct NetworkingDidUpdatePersistentKeyValueMessage {
    SIGHTFRAME_MESSAGE(NetworkingDidUpdatePersistentKeyValueMessage, "34b6a435-f9ed-420a-b2e3-6e866a52ffe6");
    Bytes Key, Value;
    static void Fields(auto field, auto& self) {
        field("Key", self.Key);
        field("Value", self.Value);
    }
};
struct NetworkingWillDeInitializeMessage {
    SIGHTFRAME_MESSAGE(NetworkingWillDeInitializeMessage, "c0e3f4b5-da75-498b-93ba-9139ec3eaa20");
    static void Fields(auto, auto&) {}
};

}  // namespace Sightframe
