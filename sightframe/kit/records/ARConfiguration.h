/*
 * Holds the settings that a session is run with, from a general base through world tracking to
 * sharing between devices. Fields names those to be serialized, with the base's nested as one
 * entry; the video format, the kit's depth settings and the detection images are left out.
 */
#pragma once

#include "sightframe/kit/depth/MonoDepthPointCloudGenerator.h"
#include "sightframe/kit/depth/MonoDepthWalkablePlaneGenerator.h"
#include "sightframe/kit/records/ARReferenceImage.h"
#include "sightframe/kit/records/ARVideoFormat.h"

namespace Sightframe {

enum class WorldAlignment : int32_t { Gravity, GravityAndHeading, Camera };
// The argument's type alone picks the name; its value isn't used.
constexpr std::string_view WireName(WorldAlignment) { return "Sightframe.AR.Configuration.WorldAlignment"; }
enum class PlaneDetection : int32_t { None, Horizontal, Vertical };
constexpr std::string_view WireName(PlaneDetection) { return "Sightframe.AR.Configuration.PlaneDetection"; }

// How a session runs. What isn't among the fields stays on this device.
struct ARConfiguration {
    bool lightEstimationEnabled = false, isDepthEstimationEnabled = false;
    uint32_t depthTargetFrameRate = 0;  // 0: the engine decides
    WorldAlignment worldAlignment = WorldAlignment::Gravity;
    std::optional<ARVideoFormat> videoFormat;  // one of those that the engine has

    // What the kit makes of the depth, for each keyframe.
    bool DepthPointCloudEnabled = false, DepthWalkablePlaneEnabled = false;
    MonoDepthPointCloudGenerator::Settings DepthPointCloudSettings;
    // MonoDepthWalkablePlaneHelper takes its grid width and voxel size from here to turn a voxel's
    // index into a place, so they must be those the plane was made with.
    MonoDepthWalkablePlaneGenerator::Settings DepthWalkablePlaneSettings;

    static constexpr std::string_view kName = "Sightframe.AR.Configuration.ARConfiguration+Serialized";
    static void Fields(auto field, auto& self) {
        field("depthTargetFrameRate", self.depthTargetFrameRate);
        field("isDepthEstimationEnabled", self.isDepthEstimationEnabled);
        field("lightEstimationEnabled", self.lightEstimationEnabled);
        field("worldAlignment", self.worldAlignment);
    }
};

struct ARWorldTrackingConfiguration : ARConfiguration {
    PlaneDetection planeDetection = PlaneDetection::Horizontal;
    bool isAutoFocusEnabled = false, isSharedExperienceEnabled = false;
    std::vector<ARReferenceImage> DetectionImages;

    static constexpr std::string_view kName =
        "Sightframe.AR.Configuration.ARWorldTrackingConfiguration+SubSerialized";
    static void Fields(auto field, auto& self) {
        field("isAutoFocusEnabled", self.isAutoFocusEnabled);
        field("isSharedExperienceEnabled", self.isSharedExperienceEnabled);
        field("planeDetection", self.planeDetection);
        field("serializedConfiguration", AsBase<ARConfiguration>(self));
    }
};

// For several devices in one place.
struct ARSharedTrackingConfiguration : ARWorldTrackingConfiguration {
    // The flag is inherited with a default of false, so the constructor turns it on; it can still
    // be changed afterwards.
    ARSharedTrackingConfiguration() { isSharedExperienceEnabled = true; }

    static constexpr std::string_view kName =
        "Sightframe.AR.Configuration.ARSharedTrackingConfiguration+SubSerialized";
    // isSharedExperienceEnabled is left out, so an object built anew has it on from the
    // constructor. The nested entry is ARConfiguration and not ARWorldTrackingConfiguration, which
    // is why two of the latter's fields are repeated here; one added there doesn't get in by
    // itself.
    static void Fields(auto field, auto& self) {
        field("isAutoFocusEnabled", self.isAutoFocusEnabled);
        field("planeDetection", self.planeDetection);
        field("serializedConfiguration", AsBase<ARConfiguration>(self));
    }
};

}  // namespace Sightframe
