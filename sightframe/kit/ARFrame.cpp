/*
 * Implements the two kinds of frame and the copying that leads from one to the other. A frame over
 * the engine fetches each thing when it is first wanted, brings what has a place or size into the
 * scale of the scene and remembers it. Serializing reads a frame through the same virtual getters,
 * so it also fills that memory. The copy then becomes a frame of its own on the other device,
 * which answers from what it was given and finds hits by geometry on the copied planes.
 */
#include "sightframe/kit/ARFrame.h"

#include <glm/gtc/matrix_transform.hpp>

#include "sightframe/kit/Engine.h"
#include "sightframe/kit/NARConversions.h"

namespace Sightframe {

// Feature points, walkable planes and textures don't travel. The screen matters twice, for the
// camera and for the display transform, so the copy fits only the viewport it was made for.
ARFrame::Serialized ARFrame::SerializeWithoutBuffers(const Viewport& screen) const {
    return {.serializedCamera = Camera().Serialize(screen),
            .serializedLightEstimate = LightEstimate(),
            .serializedAnchors = Anchors().anchors,
            .serializedPlaneAnchors = Anchors().planes,
            .serializedImageAnchors = Anchors().images,
            .serializedMap = Maps(),
            .worldScale = WorldScale(),
            .estimatedDisplayTransform = CalculateDisplayTransform(screen)};
}

ARFrame::Serialized ARFrame::Serialize(const Viewport& screen, bool compress, int compressionLevel) const {
    Serialized copy = SerializeWithoutBuffers(screen);
    // A missing picture or depth leaves its field empty, and the other one is still copied.
    if (const auto image = CapturedImageBuffer())
        copy.serializedImageBuffer = image->SerializeWithCompression(compress, compressionLevel);
    if (const auto depth = DisparityBuffer()) copy.serializedDisparityBuffer = depth->SubSerialize();
    return copy;
}

ARFrame::Serialized LazySerializer::Serialize(const ARFrame& frame, double realTime, const Viewport& screen,
                                              bool compress, int compressionLevel) {
    // The first test also keeps the division from a rate of zero. At a rate of 4, more than 0.25
    // seconds must have passed: of frames at 1.0, 1.25 and 1.26, the first and the last carry
    // their buffers.
    if (TargetFramerate < 1 || realTime - _lastCaptureTime <= 1 / TargetFramerate)
        return frame.SerializeWithoutBuffers(screen);
    _lastCaptureTime = realTime;
    return frame.Serialize(screen, compress, compressionLevel);
}

// --- Over the engine

struct NativeARFrame::Known {
    Textures textures;
    std::shared_ptr<const ImageBuffer> image;
    std::shared_ptr<const Sightframe::DisparityBuffer> depth;
    // Null is a valid answer for picture and depth, so the pointers can't tell "not asked" from
    // "there is none". These flags do.
    bool hasImage = false, hasDepth = false;
    // The outer optional says whether the engine was asked, the inner one whether it had an
    // answer.
    std::optional<std::optional<ARLightEstimate>> light;
    std::optional<Sightframe::Anchors> anchors;
    std::optional<Sightframe::Maps> maps;
    std::optional<std::optional<ARPointCloud>> featurePoints;
};

// The camera is made from _engine, not from the parameter, which has been moved from by then. This
// relies on _engine being declared before _camera.
NativeARFrame::NativeARFrame(std::shared_ptr<EngineFrame> engine, float worldScale)
    : _engine(std::move(engine)),
      _camera(_engine->GetCamera(), worldScale),
      _known(std::make_unique<Known>()) {}
// Defined here because the unique_ptr needs the whole of Known to delete it, and the header only
// declares that.
NativeARFrame::~NativeARFrame() = default;

const Textures& NativeARFrame::CapturedImageTextures() const {
    // There is no flag here: an empty list counts as not asked, so it is fetched again at the next
    // call.
    if (_known->textures.empty()) _known->textures = _engine->GetGPUTextures();
    return _known->textures;
}

std::shared_ptr<const ImageBuffer> NativeARFrame::CapturedImageBuffer() const {
    // The exchange returns the old flag and sets it in one step, so a null picture isn't asked for
    // a second time.
    if (!std::exchange(_known->hasImage, true)) _known->image = _engine->GetCPUImage();
    return _known->image;
}

std::shared_ptr<const DisparityBuffer> NativeARFrame::DisparityBuffer() const {
    if (!std::exchange(_known->hasDepth, true))
        if (const auto told = _engine->GetDisparityBuffer()) _known->depth = IntoScene(*told, WorldScale());
    return _known->depth;
}

const std::optional<ARLightEstimate>& NativeARFrame::LightEstimate() const {
    if (!_known->light) {
        _known->light = _engine->GetLightEstimate();
        if (auto& light = *_known->light) light->held = EngineMemory::Share(24);
    }
    return *_known->light;
}

const Anchors& NativeARFrame::Anchors() const {
    if (!_known->anchors) _known->anchors = IntoScene(_engine->GetAnchors(), WorldScale());
    return *_known->anchors;
}

const Maps& NativeARFrame::Maps() const {
    if (!_known->maps) _known->maps = IntoScene(_engine->GetMaps(), WorldScale());
    return *_known->maps;
}

const std::optional<ARPointCloud>& NativeARFrame::RawFeaturePoints() const {
    if (!_known->featurePoints) {
        _known->featurePoints = _engine->GetFeaturePoints();
        if (auto& cloud = *_known->featurePoints) cloud = IntoScene(std::move(*cloud), WorldScale());
    }
    return *_known->featurePoints;
}

std::vector<ARHitTestResult> NativeARFrame::HitTest(const Viewport& viewport, glm::vec2 screenPoint,
                                                    ARHitTestResultType types) const {
    // The engine takes fractions of the viewport, not pixels: (540, 960) on 1080 by 1920 becomes
    // (0.5, 0.5).
    auto hits = _engine->HitTest(viewport, screenPoint / glm::vec2(viewport.size), types);
    for (ARHitTestResult& hit : hits) hit = IntoScene(std::move(hit), WorldScale());
    return hits;
}

glm::mat4 NativeARFrame::CalculateDisplayTransform(const Viewport& viewport) const {
    const glm::mat3x2 affine = _engine->CalculateDisplayTransform(viewport);
    glm::mat4 transform(1);
    // The first two columns turn and stretch, and stay where they are. The third is the offset and
    // must go to column 3, where w = 1 adds it: an offset of (0.1, 0.2) makes that column (0.1,
    // 0.2, 0, 1).
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 2; ++row) transform[column == 2 ? 3 : column][row] = affine[column][row];
    return transform;
}

// Whoever still holds a pointer to the picture or depth keeps it alive. The flags in Known stay
// set, so later calls for these two return null instead of turning to the engine again.
void NativeARFrame::ReleaseImageAndTextures() {
    _known->textures.clear();
    _known->image = nullptr;
    _known->depth = nullptr;
    _engine->ReleaseImageAndTextures();
}

// --- Of another device

SerializedARFrame::SerializedARFrame(Serialized copy, EditorRunOption option)
    : _option(option),
      _camera(copy.serializedCamera),
      _light(std::move(copy.serializedLightEstimate)),
      _anchors{std::move(copy.serializedAnchors), std::move(copy.serializedPlaneAnchors),
               std::move(copy.serializedImageAnchors)},
      _maps(std::move(copy.serializedMap)),
      _displayTransform(copy.estimatedDisplayTransform) {
    // Both pointers stay null for a copy without buffers, which is what LazySerializer makes
    // between two pictures.
    if (auto& image = copy.serializedImageBuffer) _image = std::make_shared<ImageBuffer>(std::move(*image));
    if (auto& depth = copy.serializedDisparityBuffer)
        _depth = std::make_shared<Sightframe::DisparityBuffer>(std::move(*depth));
}

const Textures& SerializedARFrame::CapturedImageTextures() const {
    // The getter returns a reference, so the empty list has to outlive the call.
    static const Textures none;
    return none;
}
const std::optional<ARPointCloud>& SerializedARFrame::RawFeaturePoints() const {
    static const std::optional<ARPointCloud> none;
    return none;
}

// Sends a ray through the screen point and tests it against each copied plane, in that plane's own
// space.
std::vector<ARHitTestResult> SerializedARFrame::HitTest(const Viewport& viewport, glm::vec2 screenPoint,
                                                        ARHitTestResultType /*types*/) const {
    std::vector<ARHitTestResult> hits;
    if (_option == EditorRunOption::Flycam || _anchors.planes.empty()) return hits;
    constexpr float kFar = 30;
    // Leads from clip space back to the scene, undoing the projection and then the view.
    const glm::mat4 back = glm::inverse(_camera.CalculateProjectionMatrix(viewport, 0, 0) *
                                        _camera.GetViewMatrix(viewport.orientation));
    // Pixels become the range from -1 to 1, so the middle of the viewport is (0, 0). The division
    // by w undoes the perspective.
    const auto at = [&](float depth) {
        const glm::vec4 point =
            back * glm::vec4(screenPoint / glm::vec2(viewport.size) * 2.f - 1.f, depth, 1);
        return glm::vec3(point) / point.w;
    };
    // Distances are counted from the point at depth -1. The direction has length 1, so they are in
    // units of the scene.
    const glm::vec3 eye = at(-1), way = glm::normalize(at(1) - eye);
    for (const ARPlaneAnchor& plane : _anchors.planes) {
        const glm::mat4 toPlane = glm::inverse(plane.transform);
        // The 1 lets the plane's position move the point, and the 0 keeps it from moving the
        // direction. The result isn't normalized again, so a distance along it is also valid in
        // the scene.
        const glm::vec3 from(toPlane * glm::vec4(eye, 1)), along(toPlane * glm::vec4(way, 0));
        // The plane lies at y = 0 in its own space: from 1.5 above it, sinking 0.5 per unit, the
        // ray arrives after 3.
        const float distance = -from.y / along.y;
        // Doubled because extent is the full width around the centre: with an extent of 2, x = 0.8
        // gives 1.6 and is inside.
        const glm::vec3 there = glm::abs(from + along * distance) * 2.f;
        // Written as a negated "all of these hold" so that a ray parallel to the plane, whose
        // distance is infinite or not a number, is left out too.
        if (!(distance > 0 && distance <= kFar && there.x <= plane.extent.x && there.z <= plane.extent.z))
            continue;
        // The world transform carries just the place of the hit, without the plane's rotation.
        hits.push_back({.type = ARHitTestResultType::ExistingPlane,
                        .distance = distance,
                        .worldTransform = glm::translate(glm::mat4(1), eye + way * distance),
                        .localTransform = glm::mat4(1),
                        .plane = plane});
    }
    return hits;
}

void SerializedARFrame::ReleaseImageAndTextures() {
    _image = nullptr;
    _depth = nullptr;
}

}  // namespace Sightframe
