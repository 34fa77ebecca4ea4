/*
 * Describes the places a session tracks: a base anchor, planes and images as kinds of it, and a
 * bundle that holds them by kind. The anchor types list their fields under fixed names for
 * serialization, and a derived type nests its base's fields as one entry. The memory share isn't
 * listed, so it doesn't travel with the rest.
 */
#pragma once

#include "sightframe/kit/records/ARPlaneGeometry.h"
#include "sightframe/kit/records/ARReferenceImage.h"

namespace Sightframe {

enum class PlaneAlignment : int32_t { Unknown, Horizontal, Vertical };
constexpr std::string_view WireName(PlaneAlignment) { return "Sightframe.AR.Anchors.PlaneAlignment"; }

// A place in the real world that the engine keeps track of.
struct ARAnchor {
    enum AnchorType : int32_t { Base, Plane, Image };
    friend constexpr std::string_view WireName(AnchorType) {
        return "Sightframe.AR.Anchors.ARAnchor+AnchorType";
    }

    Guid identifier;
    NativeHandle nativeHandle;
    // All zeros rather than the identity, so an anchor has no usable place until this is set.
    glm::mat4 transform{0};
    AnchorType type = Base;
    float worldScale = 1;
    EngineMemory::Share held;

    // One of our own, for a session to add.
    static ARAnchor At(const glm::mat4& transform, float worldScale = 1) {
        // Naming the members works because ARAnchor is an aggregate; a constructor added to it
        // would break this. The type stays Base.
        return {.identifier = Guid::New(), .transform = transform, .worldScale = worldScale};
    }
    // Whatever has been told of it since.
    bool operator==(const ARAnchor& other) const { return identifier == other.identifier; }

    static constexpr std::string_view kName = "Sightframe.AR.Anchors.ARAnchor+Serialized";
    static void Fields(auto field, auto& self) {
        field("identifier", self.identifier);
        field("nativeHandle", self.nativeHandle);
        field("transform", self.transform);
        field("type", self.type);
        field("worldScale", self.worldScale);
    }
};

// A flat surface.
struct ARPlaneAnchor : ARAnchor {
    // The inherited type would otherwise stay Base; it tells a plane from the rest when only an
    // ARAnchor is seen.
    ARPlaneAnchor() { type = Plane; }

    PlaneAlignment alignment = PlaneAlignment::Unknown;
    glm::vec3 center{0}, extent{0};
    std::optional<ARPlaneGeometry> planeGeometry;

    static constexpr std::string_view kName = "Sightframe.AR.Anchors.ARPlaneAnchor+SubSerialized";
    static void Fields(auto field, auto& self) {
        field("alignment", self.alignment);
        field("center", self.center);
        field("extent", self.extent);
        field("planeGeometry", self.planeGeometry);
        field("serializedAnchor", AsBase<ARAnchor>(self));
    }
};

// A picture that it was asked to look for.
struct ARImageAnchor : ARAnchor {
    ARImageAnchor() { type = Image; }

    ARReferenceImage referenceImage;

    static constexpr std::string_view kName = "Sightframe.AR.Anchors.ARImageAnchor+SubSerialized";
    static void Fields(auto field, auto& self) {
        field("referenceImage", self.referenceImage);
        field("serializedAnchor", AsBase<ARAnchor>(self));
    }
};

// Some of them, each kind by itself.
struct Anchors {
    // Separate vectors, since a plane put into a vector of ARAnchor would lose its extent and
    // geometry.
    std::vector<ARAnchor> anchors;
    std::vector<ARPlaneAnchor> planes;
    std::vector<ARImageAnchor> images;

    bool Empty() const { return anchors.empty() && planes.empty() && images.empty(); }
};

}  // namespace Sightframe
