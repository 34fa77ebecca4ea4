/*
 * Declares the records that RemoteConnection sends for an AR session. Each concrete message
 * carries an ID, from which Send and Register make the tag together with the stage, and a static
 * Fields that passes names and members to a visitor. As self is deduced, the same Fields serves
 * constant objects and those being filled. A message has to be registered with the same stage it
 * is sent with, or its tag won't match.
 */
#pragma once

#include "sightframe/kit/ARFrame.h"
#include "sightframe/kit/Engine.h"
#include "sightframe/remote/Message.h"

// What desk and phone tell each other about an AR session.
namespace Sightframe {

// --- By the desk
struct ARSessionInitMessage {
    SIGHTFRAME_MESSAGE(ARSessionInitMessage, "d672ea94-f7a9-4b2b-888a-ec6c7cc327e5");
    // A stage given to Send only goes into the tag, so a receiver that has to learn it reads it
    // here.
    Guid StageIdentifier;
    bool UseImageCompression = true;
    static void Fields(auto field, auto& self) {
        field("StageIdentifier", self.StageIdentifier);
        field("UseImageCompression", self.UseImageCompression);
    }
};
struct ARSessionRunMessage {
    SIGHTFRAME_MESSAGE(ARSessionRunMessage, "98f672c4-c955-4a2d-92f4-3db73d32d77a");
    RunOptions runOptions{};
    // Empty when the run comes without a world configuration.
    std::optional<ARWorldTrackingConfiguration> serializedWorldConfiguration;
    static void Fields(auto field, auto& self) {
        field("runOptions", self.runOptions);
        field("serializedWorldConfiguration", self.serializedWorldConfiguration);
    }
};
struct ARSessionPauseMessage {
    SIGHTFRAME_MESSAGE(ARSessionPauseMessage, "6206e11b-fc99-47a8-aa09-17f23d240b43");
    // Nothing to write: that the message arrives says it all.
    static void Fields(auto, auto&) {}
};
struct ARSessionAddAnchorMessage {
    SIGHTFRAME_MESSAGE(ARSessionAddAnchorMessage, "d034e5c5-f85b-49b5-b838-95f826bc51b6");
    ARAnchor Anchor;
    static void Fields(auto field, auto& self) { field("Anchor", self.Anchor); }
};
struct ARSessionRemoveAnchorMessage {
    SIGHTFRAME_MESSAGE(ARSessionRemoveAnchorMessage, "37447ee5-8120-4d06-9aae-2e345c9f5e61");
    // The whole anchor travels, not only its identifier.
    ARAnchor Anchor;
    static void Fields(auto field, auto& self) { field("Anchor", self.Anchor); }
};
struct ARSessionSetWorldScaleMessage {
    SIGHTFRAME_MESSAGE(ARSessionSetWorldScaleMessage, "d483d6b4-a4d9-4aee-92bc-7b94e2547f2d");
    float WorldScale = 1;
    static void Fields(auto field, auto& self) { field("WorldScale", self.WorldScale); }
};
struct ARSessionDestroyMessage {
    // This ID differs from that of ARSessionInitMessage only at the start of the last group, df2c
    // against ec6c.
    SIGHTFRAME_MESSAGE(ARSessionDestroyMessage, "d672ea94-f7a9-4b2b-888a-df2c7cc327e5");
    static void Fields(auto, auto&) {}
};

// --- By the phone
struct ARSessionDidUpdateFrameMessage {
    SIGHTFRAME_MESSAGE(ARSessionDidUpdateFrameMessage, "6cea920c-6406-465f-b1a4-b0dacf370f97");
    // While the link is down a new frame replaces a waiting one with the same tag, so of frames 1,
    // 2 and 3 of one stage only 3 is sent later. Once connected, each goes out.
    static constexpr bool kOnlyNewest = true;
    ARFrame::Serialized Frame;
    static void Fields(auto field, auto& self) { field("Frame", self.Frame); }
};
// The first with depth.
struct ARSessionDidUpdateFrameWithModelParamsMessage {
    SIGHTFRAME_MESSAGE(ARSessionDidUpdateFrameWithModelParamsMessage, "b4e4ca98-2392-44ae-ba4e-5453c2da1235");
    ARFrame::Serialized Frame;
    // Written with its namespace, as the member has the name of its type.
    Sightframe::ModelParams ModelParams;
    static void Fields(auto field, auto& self) {
        field("Frame", self.Frame);
        field("ModelParams", self.ModelParams);
    }
};
// Added, updated and removed anchors travel in the same form.
struct AnchorsMessage {
    std::vector<ARAnchor> Anchors;
    std::vector<ARImageAnchor> ImageAnchors;
    std::vector<ARPlaneAnchor> PlaneAnchors;
    // The three messages below inherit this and only add an ID. This struct has none, so Send
    // can't take it by itself.
    static void Fields(auto field, auto& self) {
        field("Anchors", self.Anchors);
        field("ImageAnchors", self.ImageAnchors);
        field("PlaneAnchors", self.PlaneAnchors);
    }
};
// Three types with the same fields: the ID tells a receiver what happened to the anchors.
struct ARSessionDidAddAnchorsMessage : AnchorsMessage {
    SIGHTFRAME_MESSAGE(ARSessionDidAddAnchorsMessage, "29caee13-ddf0-4b6d-bba1-629e3e830cbb");
};
struct ARSessionDidUpdateAnchorsMessage : AnchorsMessage {
    SIGHTFRAME_MESSAGE(ARSessionDidUpdateAnchorsMessage, "47aa0a29-9954-4f08-a418-7095edd48b20");
};
struct ARSessionDidRemoveAnchorsMessage : AnchorsMessage {
    SIGHTFRAME_MESSAGE(ARSessionDidRemoveAnchorsMessage, "b0075cde-3bfc-47d0-93e2-5db5c31ec50e");
};
struct ARSessionDidAddMapsMessage {
    SIGHTFRAME_MESSAGE(ARSessionDidAddMapsMessage, "70bbbf94-3e09-4598-a87a-441027810808");
    Sightframe::Maps Maps;
    static void Fields(auto field, auto& self) { field("Maps", self.Maps); }
};
struct ARSessionDidUpdateMapsMessage {
    SIGHTFRAME_MESSAGE(ARSessionDidUpdateMapsMessage, "25ea9fd6-df35-4f12-b21e-4e41decedb66");
    Sightframe::Maps Maps;
    static void Fields(auto field, auto& self) { field("Maps", self.Maps); }
};
struct ARSessionCameraDidChangeTrackingStateMessage {
    SIGHTFRAME_MESSAGE(ARSessionCameraDidChangeTrackingStateMessage, "ebffc38a-76f5-4117-81ec-bd34a8e8f3fb");
    ARCamera::Serialized Camera;
    static void Fields(auto field, auto& self) { field("Camera", self.Camera); }
};
struct ARSessionWasInterruptedMessage {
    SIGHTFRAME_MESSAGE(ARSessionWasInterruptedMessage, "faef1627-9a10-495b-b8e6-08fe83b3ebe5");
    static void Fields(auto, auto&) {}
};
struct ARSessionInterruptionEndedMessage {
    SIGHTFRAME_MESSAGE(ARSessionInterruptionEndedMessage, "caf2fdff-19ef-4bf1-8a13-98d2b0ccc7e1");
    static void Fields(auto, auto&) {}
};
struct ARSessionDidFailWithError {
    SIGHTFRAME_MESSAGE(ARSessionDidFailWithError, "b69a76ed-a495-4e0e-a90f-4d09f42abf27");
    // The braces give an unset error a defined value.
    ARError Error{};
    static void Fields(auto field, auto& self) { field("Error", self.Error); }
};

}  // namespace Sightframe
