/*
 * Defines the messages by which the desk opens and closes shared AR on the phone, and by which the
 * phone reports peer states, poses and its own end. Each has a fixed id and lists its fields by
 * name, so ids and names must be the same on both sides.
 */
#pragma once

#include "sightframe/networking/ARNetworking.h"
#include "sightframe/remote/Message.h"

// What desk and phone tell each other about where other devices are.
namespace Sightframe {

// --- By the desk
struct ARNetworkingInitMessage {
    SIGHTFRAME_MESSAGE(ARNetworkingInitMessage, "996F0F45-634B-4CBC-86BF-95726D344AEE");
    bool ConstructFromExistingNetworking = false;
    // The type is written with its namespace because the member bears the same name.
    Sightframe::ServerConfiguration ServerConfiguration = Sightframe::ServerConfiguration::ARBE();
    Guid StageIdentifier;
    static void Fields(auto field, auto& self) {
        field("ConstructFromExistingNetworking", self.ConstructFromExistingNetworking);
        field("ServerConfiguration", self.ServerConfiguration);
        field("StageIdentifier", self.StageIdentifier);
    }
};
struct ARNetworkingDestroyMessage {
    SIGHTFRAME_MESSAGE(ARNetworkingDestroyMessage, "45f3ee9e-32ee-49d9-8c46-e0d7809305a5");
    // There is nothing to list: the arrival of the message is all it says.
    static void Fields(auto, auto&) {}
};

// --- By the phone
struct ARNetworkingDidReceiveStateFromPeerMessage {
    SIGHTFRAME_MESSAGE(ARNetworkingDidReceiveStateFromPeerMessage, "464cc2a0-8b0d-483b-abf7-94e0c3809458");
    Guid PeerIdentifier;
    Sightframe::PeerState PeerState{};
    static void Fields(auto field, auto& self) {
        field("PeerIdentifier", self.PeerIdentifier);
        field("PeerState", self.PeerState);
    }
};
struct ARNetworkingDidReceivePoseFromPeerMessage {
    // Differs from the id of the state message in a single digit, 95e0 against 94e0, so take care
    // when copying either.
    SIGHTFRAME_MESSAGE(ARNetworkingDidReceivePoseFromPeerMessage, "464cc2a0-8b0d-483b-abf7-95e0c3809458");
    Guid PeerIdentifier;
    glm::mat4 Pose{0};
    static void Fields(auto field, auto& self) {
        field("PeerIdentifier", self.PeerIdentifier);
        field("Pose", self.Pose);
    }
};
struct ARNetworkingWillDeInitializeMessage {
    SIGHTFRAME_MESSAGE(ARNetworkingWillDeInitializeMessage, "c0e3f4b5-da75-498b-93ba-9139ec3eaa29");
    static void Fields(auto, auto&) {}
};

}  // namespace Sightframe
