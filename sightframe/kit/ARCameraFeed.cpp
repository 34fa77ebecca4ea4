/*
 * Turns the session's frames into a drawable camera picture. Each frame first passes through
 * GrabCameraFeed, which places the scene camera, computes the matrices and marks the picture as
 * new. Take fetches the textures later, when somebody is about to draw, and Draw paints them over
 * the whole target. VideoFull runs the same two steps through a virtual camera, to get a texture.
 * Take has to come before Draw, which paints nothing while there are no textures.
 */
#include "sightframe/kit/ARCameraFeed.h"

#include "engine/render/Camera.h"
#include "engine/render/Gl.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "sightframe/kit/MatrixUtils.h"

namespace Sightframe {

// One triangle covers the screen without any vertex buffer: ids 0, 1 and 2 give positions (-1,-1),
// (3,-1) and (-1,3), and what sticks out is clipped. Zoom works around the middle: at 2 the
// visible coordinates run from 0.25 to 0.75, so the picture appears twice as large.
static constexpr const char* kVertex = R"(
uniform mat4 _textureTransform;
uniform float zoom;
out vec2 uv;
void main() {
    vec2 corner = vec2(float(gl_VertexID & 1), float(gl_VertexID >> 1)) * 2.0;
    uv = (_textureTransform * vec4((corner - 0.5) / zoom + 0.5, 0.0, 1.0)).xy;
    gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0);
})";
// With separate planes the colour parts are centred on 0.5, so they are shifted to zero before the
// conversion. Y, Cb and Cr of 0.5 each give a plain grey of 0.5.
static constexpr const char* kFragment = R"(
uniform sampler2D _texture, _textureY, _textureCbCr;
uniform bool isApart;
in vec2 uv;
out vec4 result;
void main() {
    vec3 color = texture(_texture, uv).rgb;
    if (isApart) {
        float y = texture(_textureY, uv).r;
        vec2 c = texture(_textureCbCr, uv).rg - 0.5;
        color = vec3(y + 1.402 * c.y, y - 0.344 * c.x - 0.714 * c.y, y + 1.772 * c.x);
    }
    result = vec4(color, 1.0);
})";

ARCameraFeed::ARCameraFeed(IARSession& session, Container& scope, const Resolution& resolution)
    : _session(session),
      _scope(scope),
      _resolution(resolution),
      _originalOrientation(Viewport::Of(scope.GetOrAdd<SceneRenderer>()).orientation) {
    session.DidUpdateFrame.Add(*this, [this](IARSession&, const Frame& frame) { GrabCameraFeed(frame); });
}

void ARCameraFeed::SetCameraToBeUpdated(Camera* camera) {
    _camera = camera ? Ref<Camera>(*camera) : Ref<Camera>();
}

Viewport ARCameraFeed::Size(const ARFrame& frame) const {
    const Viewport screen = Viewport::Of(_scope.GetOrAdd<SceneRenderer>());
    const auto isWide = [](ScreenOrientation orientation) {
        return orientation == ScreenOrientation::LandscapeLeft;
    };
    switch (_resolution.mode) {
        case Resolution::Fixed:
            return {_resolution.size, _originalOrientation};
        case Resolution::Custom:
            if (isWide(screen.orientation) == isWide(_originalOrientation))
                return {_resolution.size, screen.orientation};
            // Size was given for the orientation at creation. 720 by 1280 asked for in portrait
            // becomes 1280 by 720 once the screen is in LandscapeLeft.
            return {{_resolution.size.y, _resolution.size.x}, screen.orientation};
        case Resolution::FromHardware:
            return {frame.Camera().ImageResolution(), screen.orientation};
        default:
            return screen;
    }
}

void ARCameraFeed::GrabCameraFeed(const Frame& frame) {
    const Viewport viewport = Size(*frame);
    if (_camera) {
        // The view matrix leads from the scene to the camera; its inverse is the camera's own
        // place and rotation.
        const glm::mat4 pose = glm::inverse(frame->Camera().GetViewMatrix(viewport.orientation));
        _camera->Host().SetPosition(MatrixUtils::ToPosition(pose));
        _camera->Host().SetRotation(MatrixUtils::ToRotation(pose));
    }
    constexpr float kNear = 0.25f, kFar = 100;
    _projectionTransform = frame->Camera().CalculateProjectionMatrix(
        viewport, _camera ? _camera->nearClip : kNear, _camera ? _camera->farClip : kFar);
    // Here the target has the size of the camera's picture, so nothing has to be cropped or turned
    // to fit.
    _displayTransform = _resolution.mode == Resolution::FromHardware
                            ? glm::mat4(1)
                            : frame->CalculateDisplayTransform(viewport);
    // Two flags, because Take uses up the first. A camera that has already drawn this frame must
    // not keep VideoFull from rendering it too.
    _isNew = _isNewForVideo = true;
    FeedUpdated.Run(*this);
}

// From the card, or out of the planes that another device has sent.
void ARCameraFeed::Take() {
    const Frame& frame = _session.CurrentFrame();
    // The frame is tested first, so that the mark is not used up while there is nothing to take.
    if (!frame || !std::exchange(_isNew, false)) return;
    if (Textures told = frame->CapturedImageTextures(); !told.empty()) {
        _textures = std::move(told);
    } else if (const auto image = frame->CapturedImageBuffer(); image && image->AllPlanes().size() == 2) {
        const auto& planes = image->AllPlanes();
        _textures.resize(2);
        for (size_t i = 0; i < 2; ++i) {
            const glm::ivec2 size(planes[i].width, planes[i].height);
            // Textures are kept from frame to frame and only made anew when the size changes.
            // Plane 0 has one byte for each pixel, the brightness; plane 1 has two, the colours.
            if (!_textures[i] || _textures[i]->Size() != size)
                _textures[i] =
                    std::make_shared<Texture>(i ? Texture::Data::TwoBytes : Texture::Data::Byte, size);
            _textures[i]->SetData(planes[i].data);
        }
    }
    _textureMode = _textures.size() == 2 ? TextureType::YCbCr : TextureType::BGRA;
}

void ARCameraFeed::Draw(float zoom) {
    if (!GpuHandle::HasContext() || _textures.empty()) return;
    // Made at the first draw, since GL objects need a context, which may not exist yet when the
    // feed is created.
    if (!_program.IsAlive()) {
        _program = Gl::Program(kVertex, kFragment);
        _corners = GpuHandle(GpuHandle::Kind::VertexArray);
    }
    const auto place = [this](const char* name) { return glGetUniformLocation(_program.Id(), name); };
    const bool isApart = _textureMode == TextureType::YCbCr;
    GLint unit = 0;
    glUseProgram(_program.Id());
    // With a single texture the second round binds it again, because the index is held to the last
    // one. Thus both units have something valid to sample in either mode.
    for (const char* name : {isApart ? "_textureY" : "_texture", "_textureCbCr"}) {
        glActiveTexture(GLenum(GL_TEXTURE0 + unit));
        glBindTexture(GL_TEXTURE_2D, _textures[std::min(size_t(unit), _textures.size() - 1)]->Id());
        glUniform1i(place(name), unit++);
    }
    glUniform1i(place("isApart"), isApart);
    glUniform1f(place("zoom"), zoom);
    glUniformMatrix4fv(place("_textureTransform"), 1, false, &_displayTransform[0][0]);
    // Without the depth test nothing is written to the depth buffer either, so the scene drawn
    // afterwards is not hidden by the picture.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    // It holds no attributes, but core profiles refuse to draw without a bound vertex array.
    glBindVertexArray(_corners.Id());
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

const std::shared_ptr<Texture>& ARCameraFeed::VideoFull() {
    const Frame& frame = _session.CurrentFrame();
    // Without a new frame the last texture is returned, which is null until a first frame has been
    // rendered.
    if (!frame || !std::exchange(_isNewForVideo, false)) return _videoFull;
    if (!_videoFull) {
        _videoFull = Texture::CreateTarget(Size(*frame).size);
        _virtualCamera = VirtualCamera::CreateSnapshotVirtualCamera(
            _scope, [this] { Draw(); }, std::numeric_limits<int32_t>::min());
        _virtualCamera->SetTarget(_videoFull);
        _virtualCamera->OnPreRender.Add([this] { Take(); });
    }
    _virtualCamera->ForceRender();
    return _videoFull;
}

void ARSessionCameraFeedExtension::OnCreate() {
    // The feed keeps a plain reference to its session and must not outlive it. References from
    // GetCameraFeed end here too; the next call makes a new feed.
    _hub->WillDeinitialize.Add(*this, [this] { _feed = nullptr; });
}

ARCameraFeed& ARSessionCameraFeedExtension::GetCameraFeed(IARSession& session,
                                                          const ARCameraFeed::Resolution& resolution) {
    if (!_feed) _feed = Own<ARCameraFeed>(new ARCameraFeed(session, Scope(), resolution));
    return *_feed;
}

}  // namespace Sightframe
