#pragma once

#include "sightframe/kit/ARCamera.h"
#include "sightframe/kit/ImageBuffer.h"
#include "sightframe/kit/depth/DisparityBuffer.h"
#include "sightframe/kit/records/ARAnchor.h"
#include "sightframe/kit/records/ARHitTestResult.h"
#include "sightframe/kit/records/ARLightEstimate.h"
#include "sightframe/kit/records/ARMap.h"
#include "sightframe/kit/records/ARPointCloud.h"

namespace Engine {
class Texture;
}

namespace Sightframe {

class EngineFrame;
class MonoDepthWalkablePlane;
using Textures = std::vector<std::shared_ptr<Texture>>;

// What the camera sees at one moment and what is known then, in the scene. Whoever needs it longer keeps it;
// its pictures and depth go when the next one comes.
class ARFrame {
public:
    // As it travels to other devices.
    struct Serialized {
        std::optional<ImageBuffer::Serialized> serializedImageBuffer;
        std::optional<DisparityBuffer::SubSerialized> serializedDisparityBuffer;
        ARCamera::Serialized serializedCamera;
        std::optional<ARLightEstimate> serializedLightEstimate;
        std::vector<ARAnchor> serializedAnchors;
        std::vector<ARPlaneAnchor> serializedPlaneAnchors;
        std::vector<ARImageAnchor> serializedImageAnchors;
        Maps serializedMap;
        float worldScale = 1;
        glm::mat4 estimatedDisplayTransform{0};

        static constexpr std::string_view kName = "Sightframe.AR.Frame.ARFrame+Serialized";
        static void Fields(auto field, auto& self) {
            field("estimatedDisplayTransform", self.estimatedDisplayTransform);
            field("serializedAnchors", self.serializedAnchors);
            field("serializedCamera", self.serializedCamera);
            field("serializedDisparityBuffer", self.serializedDisparityBuffer);
            field("serializedImageAnchors", self.serializedImageAnchors);
            field("serializedImageBuffer", self.serializedImageBuffer);
            field("serializedLightEstimate", self.serializedLightEstimate);
            field("serializedMap", self.serializedMap);
            field("serializedPlaneAnchors", self.serializedPlaneAnchors);
            field("worldScale", self.worldScale);
        }
    };

    virtual ~ARFrame() = default;

    // One in colour, or brightness and colours apart; none for a frame of another device.
    virtual const Textures& CapturedImageTextures() const = 0;
    virtual std::shared_ptr<const ImageBuffer> CapturedImageBuffer() const = 0;              // may be null
    virtual std::shared_ptr<const Sightframe::DisparityBuffer> DisparityBuffer() const = 0;  // may be null
    virtual const ARCamera& Camera() const = 0;
    virtual const std::optional<ARLightEstimate>& LightEstimate() const = 0;
    virtual const Sightframe::Anchors& Anchors() const = 0;
    virtual const Sightframe::Maps& Maps() const = 0;
    virtual const std::optional<ARPointCloud>& RawFeaturePoints() const = 0;
    float WorldScale() const { return Camera().WorldScale(); }
    // What the kit makes of the depth, if the session is to.
    std::optional<ARPointCloud> MonoDepthFeaturePoints;
    std::shared_ptr<const Sightframe::MonoDepthWalkablePlane> MonoDepthWalkablePlane;

    // Where that point of the viewport lies in the real world, in pixels from the bottom left; the nearest
    // first.
    virtual std::vector<ARHitTestResult> HitTest(const Viewport& viewport, glm::vec2 screenPoint,
                                                 ARHitTestResultType types) const = 0;
    // From the texture coordinates of a viewport to those of the picture that fills it.
    virtual glm::mat4 CalculateDisplayTransform(const Viewport& viewport) const = 0;
    virtual void ReleaseImageAndTextures() = 0;
    // Null for a frame of another device.
    virtual std::shared_ptr<EngineFrame> OfEngine() const { return nullptr; }

    Serialized Serialize(const Viewport& screen, bool compress, int compressionLevel) const;
    Serialized SerializeWithoutBuffers(const Viewport& screen) const;
};
using Frame = std::shared_ptr<ARFrame>;

// Over the engine, which is asked once for each thing.
class NativeARFrame : public ARFrame {
public:
    NativeARFrame(std::shared_ptr<EngineFrame> engine, float worldScale);
    ~NativeARFrame() override;

    const Textures& CapturedImageTextures() const override;
    std::shared_ptr<const ImageBuffer> CapturedImageBuffer() const override;
    std::shared_ptr<const Sightframe::DisparityBuffer> DisparityBuffer() const override;
    const ARCamera& Camera() const override { return _camera; }
    const std::optional<ARLightEstimate>& LightEstimate() const override;
    const Sightframe::Anchors& Anchors() const override;
    const Sightframe::Maps& Maps() const override;
    const std::optional<ARPointCloud>& RawFeaturePoints() const override;
    std::vector<ARHitTestResult> HitTest(const Viewport& viewport, glm::vec2 screenPoint,
                                         ARHitTestResultType types) const override;
    glm::mat4 CalculateDisplayTransform(const Viewport& viewport) const override;
    void ReleaseImageAndTextures() override;
    std::shared_ptr<EngineFrame> OfEngine() const override { return _engine; }

private:
    struct Known;
    const std::shared_ptr<EngineFrame> _engine;
    const ARCamera _camera;
    const std::unique_ptr<Known> _known;
    const EngineMemory::Share _held{4'147'224};
};

// Of another device.
class SerializedARFrame : public ARFrame {
public:
    // How the one who watches gets about: with that device, or by itself.
    enum class EditorRunOption : int32_t { Remote, Flycam };
    friend constexpr std::string_view WireName(EditorRunOption) {
        return "Sightframe.AR.ARSession+EditorRunOption";
    }

    // Raises a failure when the copy says more than it holds.
    explicit SerializedARFrame(Serialized copy, EditorRunOption option = EditorRunOption::Remote);

    const Textures& CapturedImageTextures() const override;
    std::shared_ptr<const ImageBuffer> CapturedImageBuffer() const override { return _image; }
    std::shared_ptr<const Sightframe::DisparityBuffer> DisparityBuffer() const override { return _depth; }
    const ARCamera& Camera() const override { return _camera; }
    const std::optional<ARLightEstimate>& LightEstimate() const override { return _light; }
    const Sightframe::Anchors& Anchors() const override { return _anchors; }
    const Sightframe::Maps& Maps() const override { return _maps; }
    const std::optional<ARPointCloud>& RawFeaturePoints() const override;
    // Finds planes only, and for a flying camera nothing.
    std::vector<ARHitTestResult> HitTest(const Viewport& viewport, glm::vec2 screenPoint,
                                         ARHitTestResultType types) const override;
    glm::mat4 CalculateDisplayTransform(const Viewport&) const override { return _displayTransform; }
    void ReleaseImageAndTextures() override;

private:
    const EditorRunOption _option;
    const ARCamera _camera;
    const std::optional<ARLightEstimate> _light;
    const Sightframe::Anchors _anchors;
    const Sightframe::Maps _maps;
    const glm::mat4 _displayTransform;
    std::shared_ptr<const ImageBuffer> _image;
    std::shared_ptr<const Sightframe::DisparityBuffer> _depth;
};

// Copies frames for another device: each of them, but with its picture and depth no more often than that one
// wants.
class LazySerializer {
public:
    float TargetFramerate = 0;  // of pictures; below 1 it wants none

    ARFrame::Serialized Serialize(const ARFrame& frame, double realTime, const Viewport& screen,
                                  bool compress, int compressionLevel);

private:
    double _lastCaptureTime = 0;
};

}  // namespace Sightframe
