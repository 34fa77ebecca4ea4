#pragma once

#include "engine/render/GpuHandle.h"
#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/VirtualCamera.h"

namespace Sightframe {

// The picture of the phone's camera, with what it takes to show it: behind all that a camera of the scene
// sees, or as a texture.
class ARCameraFeed : public Owner {
public:
    enum class TextureType : int32_t { Unknown, YCbCr, BGRA };
    struct Resolution {
        enum Mode : int32_t { Default, Custom, FromHardware, Screen, Fixed };
        glm::ivec2 size{0};  // for Custom, which turns with the screen, and for Fixed
        Mode mode = Default;
    };

    ARCameraFeed(IARSession& session, Container& scope, const Resolution& resolution);

    // How the picture comes: in colour, or its brightness and colours apart.
    TextureType TextureMode() const { return _textureMode; }
    // From the texture coordinates of the viewport to those of the camera's picture.
    const glm::mat4& DisplayTransform() const { return _displayTransform; }
    // For a camera of the scene that shall see the same; the identity before the first frame.
    const glm::mat4& ProjectionTransform() const { return _projectionTransform; }
    static constexpr float FrameRate = 60;
    HandlerList<ARCameraFeed&> FeedUpdated;  // a new picture is there

    // The camera is placed where the phone is; its clip planes go into the projection.
    void SetCameraToBeUpdated(Camera* camera);

    // For a camera's beforeDraw, and then its cleared: fills the whole target, or with a zoom more than that.
    void Take();
    void Draw(float zoom = 1);
    // The same as a texture, of the size that was asked for.
    const std::shared_ptr<Texture>& VideoFull();

private:
    void GrabCameraFeed(const Frame& frame);
    Viewport Size(const ARFrame& frame) const;

    IARSession& _session;
    Container& _scope;
    const Resolution _resolution;
    const ScreenOrientation _originalOrientation;
    Ref<Camera> _camera;
    TextureType _textureMode = TextureType::BGRA;
    glm::mat4 _displayTransform{1}, _projectionTransform{1};
    bool _isNew = false, _isNewForVideo = false;  // the frame; its picture is only taken when somebody looks
    Textures _textures;
    std::unique_ptr<VirtualCamera> _virtualCamera;
    std::shared_ptr<Texture> _videoFull;
    GpuHandle _program, _corners;
};

// One feed for each session.
class ARSessionCameraFeedExtension : public Service {
public:
    // The size counts for the first who asks.
    ARCameraFeed& GetCameraFeed(IARSession& session, const ARCameraFeed::Resolution& resolution);

    void OnCreate() override;

private:
    Inject<ARSession> _hub;
    Own<ARCameraFeed> _feed;
};

}  // namespace Sightframe
