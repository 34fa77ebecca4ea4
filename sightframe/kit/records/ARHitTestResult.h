/*
 * Describes what a ray from the screen met: the kind of hit, its distance and transforms, and the
 * anchor if there is one. The kinds are bits, so a request can combine several and Includes can
 * test them.
 */
#pragma once

#include "sightframe/kit/records/ARAnchor.h"

namespace Sightframe {

// What a ray through the screen can meet; a question may name several.
enum class ARHitTestResultType : int32_t {
    None = 0,
    FeaturePoint = 1,
    EstimatedArbitraryPlane = 2,
    EstimatedHorizontalPlane = 4,
    EstimatedVerticalPlane = 8,
    ExistingPlane = 16,
    ExistingPlaneUsingExtent = 32,
    ExistingPlaneUsingGeometry = 64,
    All = -1,
};
constexpr std::string_view WireName(ARHitTestResultType) {
    return "Sightframe.AR.HitTest.ARHitTestResultType";
}
// 16 | 32 gives 48, which has no name of its own but is a valid value, as the underlying type is
// fixed.
constexpr ARHitTestResultType operator|(ARHitTestResultType a, ARHitTestResultType b) {
    return ARHitTestResultType(int32_t(a) | int32_t(b));
}
// One shared bit is enough: 48 includes 32 but not 8, and None is included in nothing, not even in
// All.
constexpr bool Includes(ARHitTestResultType types, ARHitTestResultType type) {
    return int32_t(types) & int32_t(type);
}

struct ARHitTestResult {
    ARHitTestResultType type = ARHitTestResultType::None;
    float distance = 0;
    glm::mat4 worldTransform{0}, localTransform{0};
    float worldScale = 0;
    EngineMemory::Share held;

    // What was met, if the engine keeps track of it: one of these.
    std::optional<ARAnchor> anchor;
    std::optional<ARPlaneAnchor> plane;
    std::optional<ARImageAnchor> image;
    // A plane goes before an image and an image before a plain anchor; null if none is set. The
    // pointer leads into this result and lasts no longer than it does.
    const ARAnchor* Anchor() const {
        if (plane) return &*plane;
        if (image) return &*image;
        return anchor ? &*anchor : nullptr;
    }

    static constexpr std::string_view kName = "Sightframe.AR.HitTest.ARHitTestResult+Serialized";
    static void Fields(auto field, auto& self) {
        field("anchor", self.anchor);
        field("distance", self.distance);
        field("image", self.image);
        field("localTransform", self.localTransform);
        field("plane", self.plane);
        field("type", self.type);
        field("worldScale", self.worldScale);
        field("worldTransform", self.worldTransform);
    }
};

}  // namespace Sightframe
