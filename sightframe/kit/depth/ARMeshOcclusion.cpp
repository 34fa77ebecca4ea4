/*
 * Fills a camera's depth buffer from a picture of disparities, in one draw over the whole screen
 * once the camera is cleared. Draw gets the latest disparities through OnCard and hands the
 * camera's projection to the shader, so that the depths written compare with those of what is
 * drawn later. It does nothing while occlusion is off or before the first disparities have come.
 */
#include "sightframe/kit/depth/ARMeshOcclusion.h"

#include "engine/render/Camera.h"
#include "engine/render/Gl.h"
#include "engine/render/Texture.h"

namespace Sightframe {

// One triangle covers the screen without any vertex data: numbers 0, 1 and 2 give the corners (-1,
// -1), (3, -1) and (-1, 3).
static constexpr const char* kVertex = R"(
uniform vec2 shown;
out vec2 uv;
void main() {
    vec2 corner = vec2(float(gl_VertexID & 1), float(gl_VertexID >> 1)) * 4.0 - 1.0;
    uv = vec2(corner.x, -corner.y) * 0.5 * shown + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
})";
// The distance is worldScale / disparity, and the projected depth depthOf.x + depthOf.y /
// distance. With near 1 and far 3 these are 2 and -3, so at scale 1 a disparity of 0.5 gives 0.5,
// stored as 0.75. Without a disparity the point counts as farthest.
static constexpr const char* kFragment = R"(
uniform sampler2D _disparityTexture;
uniform vec2 depthOf;
uniform float worldScale;
in vec2 uv;
out vec4 result;
void main() {
    float disparity = texture(_disparityTexture, uv).r;
    float depth = disparity > 0.0 ? depthOf.x + depthOf.y * disparity / worldScale : 1.0;
    gl_FragDepth = clamp(depth * 0.5 + 0.5, 0.0, 1.0);
    result = vec4(uv.x, disparity, uv.y, 1.0);
})";

ARMeshOcclusion::ARMeshOcclusion(Camera& targetCamera, DepthTexture& disparities, float worldScale,
                                 float screenScaleFactor)
    : _disparities(disparities), _worldScale(worldScale), _screenScaleFactor(screenScaleFactor) {
    targetCamera.cleared.Add(*this, [this, &targetCamera] { Draw(targetCamera); });
}

void ARMeshOcclusion::Draw(const Camera& camera) {
    if (!OcclusionEnabled || !_disparities.OnCard()) return;
    if (!_program.IsAlive()) {
        _program = Gl::Program(kVertex, kFragment);
        _corners = GpuHandle(GpuHandle::Kind::VertexArray);
    }
    // The depth is as high as the picture, but may be wider than what is shown of it.
    const glm::vec2 size(_disparities.Size());
    // A camera aspect of 0.5 on a picture of aspect 0.75 shows the middle two thirds of its width.
    const glm::vec2 shown = glm::vec2(camera.Aspect() / (size.x / size.y), 1) / _screenScaleFactor;
    const glm::mat4 projection = camera.Projection();
    const auto place = [this](const char* name) { return glGetUniformLocation(_program.Id(), name); };
    glUseProgram(_program.Id());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _disparities.OnCard()->Id());
    glUniform1i(place("_disparityTexture"), 0);
    glUniform2f(place("shown"), shown.x, shown.y);
    glUniform2f(place("depthOf"), projection[2][2], projection[3][2]);
    glUniform1f(place("worldScale"), _worldScale);
    const auto mask = int32_t(DebugColorMask);
    // From the highest bit down: red, green, blue, alpha. 5 lets green and alpha through; None
    // leaves the colors alone and writes depth only.
    glColorMask(mask & 8, mask & 4, mask & 2, mask & 1);
    glEnable(GL_DEPTH_TEST);
    // OpenGL writes depth only while the test is on, so it is on and lets everything pass.
    glDepthFunc(GL_ALWAYS);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glBindVertexArray(_corners.Id());
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glColorMask(true, true, true, true);
}

}  // namespace Sightframe
