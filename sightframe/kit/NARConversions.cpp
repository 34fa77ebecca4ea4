/*
 * Brings what the engine tells into the scene by turning y over and applying the world scale.
 * Records come by value, are changed and handed back; those that hold others pass them to the
 * overload for their type. Most of them take a new memory share on the way, because a copied share
 * counts nothing.
 */
#include "sightframe/kit/NARConversions.h"

#include "sightframe/kit/depth/DisparityBuffer.h"

namespace Sightframe {

// Only the position is scaled, so the axes keep their length: a position of (1, 2, 3) at scale 2
// becomes (2, -4, 6).
glm::mat4 IntoScene(const glm::mat4& matrix, float worldScale) {
    glm::mat4 placed = NARConversions::FromNARToEngine(matrix);
    placed[3] = glm::vec4(glm::vec3(placed[3]) * worldScale, placed[3].w);
    return placed;
}
// Turning y over twice changes nothing, so the inverse scale is enough to go back: (2, -4, 6) at
// scale 2 is (1, 2, 3) again. The scale must not be 0.
glm::mat4 OutOfScene(const glm::mat4& matrix, float worldScale) { return IntoScene(matrix, 1 / worldScale); }

static void Place(ARAnchor& anchor, float worldScale, int64_t bytes) {
    anchor.transform = IntoScene(anchor.transform, worldScale);
    // The scale stays with the anchor, so that AddAnchor can undo just this one later.
    anchor.worldScale = worldScale;
    anchor.held = EngineMemory::Share(bytes);
}

ARAnchor IntoScene(ARAnchor anchor, float worldScale) {
    Place(anchor, worldScale, 80);
    return anchor;
}
ARImageAnchor IntoScene(ARImageAnchor image, float worldScale) {
    Place(image, worldScale, 80);
    return image;
}
ARPlaneAnchor IntoScene(ARPlaneAnchor plane, float worldScale) {
    Place(plane, worldScale, 80 + 32);
    plane.center = NARConversions::FromNARToEngine(plane.center * worldScale);
    plane.extent *= worldScale;
    if (plane.planeGeometry) {
        for (glm::vec3& corner : plane.planeGeometry->boundaryVertices)
            corner = NARConversions::FromNARToEngine(corner);
        plane.planeGeometry->held = EngineMemory::Share(600);
    }
    return plane;
}

template <class T>
static void PlaceAll(std::vector<T>& records, float worldScale) {
    // The record's type picks the overload, so planes and images get their own treatment and not
    // just that of a plain anchor.
    for (T& record : records) record = IntoScene(std::move(record), worldScale);
}
Anchors IntoScene(Anchors anchors, float worldScale) {
    PlaceAll(anchors.anchors, worldScale);
    PlaceAll(anchors.planes, worldScale);
    PlaceAll(anchors.images, worldScale);
    return anchors;
}

Maps IntoScene(Maps maps, float worldScale) {
    for (ARMap& map : maps) {
        map.transform = IntoScene(map.transform, worldScale);
        map.worldScale = worldScale;
        map.held = EngineMemory::Share(80);
    }
    return maps;
}

ARPointCloud IntoScene(ARPointCloud cloud, float worldScale) {
    for (glm::vec3& point : cloud.points) point = NARConversions::FromNARToEngine(point * worldScale);
    cloud.worldScale = worldScale;
    // A flat share, however many points there are.
    cloud.held = EngineMemory::Share(4000);
    return cloud;
}

std::shared_ptr<const DisparityBuffer> IntoScene(const DisparityBuffer& depth, float worldScale) {
    // The source is const, so a copy takes the new matrix. A view matrix can be placed like a
    // pose: for rigid ones, the inverse of the placed pose is the placed inverse.
    auto placed = std::make_shared<DisparityBuffer>(depth);
    placed->ViewMatrix = IntoScene(depth.ViewMatrix, worldScale);
    return placed;
}

ARHitTestResult IntoScene(ARHitTestResult hit, float worldScale) {
    hit.distance *= worldScale;
    hit.worldTransform = IntoScene(hit.worldTransform, worldScale);
    hit.localTransform = NARConversions::FromNARToEngine(hit.localTransform);
    hit.worldScale = worldScale;
    hit.held = EngineMemory::Share(148);
    if (hit.anchor) hit.anchor = IntoScene(std::move(*hit.anchor), worldScale);
    if (hit.plane) hit.plane = IntoScene(std::move(*hit.plane), worldScale);
    if (hit.image) hit.image = IntoScene(std::move(*hit.image), worldScale);
    return hit;
}

}  // namespace Sightframe
