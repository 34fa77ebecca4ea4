#pragma once

#include "sightframe/kit/ARReferenceImages.h"
#include "sightframe/kit/SightframeFilePreloader.h"
#include "sightframe/kit/depth/ARMeshOcclusion.h"
#include "sightframe/markers/ImageDataUtils.h"
#include "sightframe/markers/MarkerMetadata.h"
#include "sightframe/networking/objects/ReplicatedSceneObject.h"
#include "sightframe/remote/ARNetworkingMessages.h"
#include "sightframe/remote/NetworkingMessages.h"
#include "sightframe/remote/SessionMessages.h"
#include "sightframe/remote/Transports.h"

namespace Sightframe {

// Calls it with the type of everything that can travel between a phone and a desk.
template <class... T>
void ForEachType(auto use) {
    (use(std::type_identity<T>()), ...);
}
void ForEachRecord(auto use) {
    ForEachType<ARAnchor, ARMap, ARImageAnchor, ARPlaneAnchor, ImageBuffer::SerializedPlane>(use);
    ForEachType<ARVideoFormat, ARReferenceImage, ARPointCloud, ARPlaneGeometry, ARLightEstimate,
                ImageBuffer::CompressedImage, ImageBuffer::Serialized, ARHitTestResult, ARFrame::Serialized,
                DisparityBuffer::SubSerialized, ModelParams, ARConfiguration, ARSharedTrackingConfiguration,
                ARWorldTrackingConfiguration, ARCamera::Serialized, ServerConfiguration, MarkerMetadata,
                RemoteMessage>(use);
    ForEachType<ARSessionInitMessage, ARSessionRunMessage, ARSessionPauseMessage, ARSessionAddAnchorMessage,
                ARSessionRemoveAnchorMessage, ARSessionSetWorldScaleMessage, ARSessionDestroyMessage,
                ARSessionDidUpdateFrameMessage, ARSessionDidUpdateFrameWithModelParamsMessage,
                ARSessionDidAddAnchorsMessage, ARSessionDidUpdateAnchorsMessage,
                ARSessionDidRemoveAnchorsMessage, ARSessionDidAddMapsMessage, ARSessionDidUpdateMapsMessage,
                ARSessionCameraDidChangeTrackingStateMessage, ARSessionWasInterruptedMessage,
                ARSessionInterruptionEndedMessage, ARSessionDidFailWithError>(use);
    ForEachType<NetworkingInitMessage, NetworkingJoinMessage, NetworkingLeaveMessage,
                NetworkingDestroyMessage, NetworkingSendDataToPeersMessage,
                NetworkingStorePersistentKeyValueMessage, NetworkingDidConnectMessage,
                NetworkingConnectionDidFailWithErrorMessage, NetworkingWillDisconnectMessage,
                NetworkingDidReceiveDataFromPeerMessage, NetworkingDidAddPeerMessage,
                NetworkingDidRemovePeerMessage, NetworkingDidUpdatePersistentKeyValueMessage,
                NetworkingWillDeInitializeMessage>(use);
    ForEachType<ARNetworkingInitMessage, ARNetworkingDestroyMessage,
                ARNetworkingDidReceiveStateFromPeerMessage, ARNetworkingDidReceivePoseFromPeerMessage,
                ARNetworkingWillDeInitializeMessage>(use);
}
void ForEachEnum(auto use) {
    ForEachType<ARError, RunOptions, ARAnchor::AnchorType, PlaneAlignment, TrackingState, TrackingStateReason,
                PlaneDetection, WorldAlignment, ARHitTestResultType,
                ImageBuffer::Serialized::SerializationMode, ImageFormat, PeerState,
                MarkerMetadata::MarkerSource>(use);
    // No message has these yet.
    ForEachType<ARHardwareCapability, ARSoftwareSupport, ARSessionState, SerializedARFrame::EditorRunOption,
                ARReferenceImages::Orientation, ARReferenceImages::AlphaInfo,
                ARReferenceImages::ByteOrderInfo, FilePreloadStatus, SightframeFilePreloader::Features,
                MarkerScanOption, TransportType, DestructionAuthorizedPeerOptions, RemoteDeviceRole,
                RemoteConnectionState, RemoteConnectionError, RemoteConnection::Version,
                RemoteConnection::ConnectionMethod, MonoDepthError, ARMeshOcclusion::ColorMask,
                ImageDataUtils::TransformType>(use);
}

// So that they can stand where any value can.
void RegisterRecords();

}  // namespace Sightframe
