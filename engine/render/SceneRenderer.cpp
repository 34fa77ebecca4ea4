/*
 * Draws a frame: the cameras take turns by depth, into their own target or the screen, which may
 * first be drawn smaller and then stretched. For each camera, Collect picks the renderers it sees
 * and those that cast shadows, sorts both lists and writes one instance per item in the same
 * order. PlaceShadows then fits the sun's matrix around the casters, Upload sends the buffers, and
 * DrawShadows and DrawScene walk the lists. The order matters, since each step reads members that
 * the one before has filled. Without a graphics context the collecting still runs, but nothing is
 * drawn.
 */
#include "engine/render/SceneRenderer.h"

#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/FrameBlock.h"
#include "engine/render/Gl.h"
#include "engine/render/Light.h"
#include "engine/render/PosedRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

#include <glm/gtc/matrix_transform.hpp>

#include <bit>

namespace Engine {

namespace {

constexpr int kShadowSide = 2048;
// The first of three attributes that hold the rows of an instance's matrix. It must match
// locations 4 to 6 in the shaders; 7 belongs to the bonds in Pose::kSource.
constexpr int kInstanceAttribute = 4;

// Pose::kSource is put in front of this and supplies Bend, which also wants a normal; depth needs
// none, so n is a dummy.
constexpr const char* kShadowVertex = R"(
uniform mat4 shadowMatrix;
layout(location = 0) in vec3 position;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
void main() {
    vec4 p = vec4(position, 1.0);
    vec3 n = vec3(0.0);
    Bend(p, n);
    gl_Position = shadowMatrix * vec4(dot(row0, p), dot(row1, p), dot(row2, p), 1.0);
})";
constexpr const char* kShadowFragment = "void main() {}";

// Vertices 0, 1 and 2 land on (-1, -1), (3, -1) and (-1, 3), one triangle that covers the whole
// picture without a vertex buffer. Each corner is taken back to the near and the far plane, and
// the difference is the direction of view.
constexpr const char* kSkyVertex = R"(
uniform mat4 back;
out vec3 direction;
void main() {
    vec2 corner = vec2(float(gl_VertexID & 1), float(gl_VertexID >> 1)) * 4.0 - 1.0;
    vec4 near = back * vec4(corner, -1.0, 1.0), far = back * vec4(corner, 1.0, 1.0);
    direction = far.xyz / far.w - near.xyz / near.w;
    gl_Position = vec4(corner, 0.0, 1.0);
})";
constexpr const char* kSkyFragment = R"(
uniform vec4 top, horizon;
in vec3 direction;
out vec4 result;
void main() {
    result = vec4(mix(horizon.rgb, top.rgb, smoothstep(0.0, 0.45, normalize(direction).y)), 1.0);
})";

// The six planes of a view, as the last row of the matrix plus or minus one of the first three.
// They are not normalized, which does no harm as only the sign of a distance is used.
struct Frustum {
    explicit Frustum(const glm::mat4& matrix) {
        glm::mat4 rows = glm::transpose(matrix);
        for (int i = 0; i < 6; ++i) {
            planes[i] = i & 1 ? rows[3] - rows[i / 2] : rows[3] + rows[i / 2];
            reach[i] = glm::abs(glm::vec3(planes[i]));
        }
    }
    // A box is out once it lies wholly behind one plane. With the plane x + 1 >= 0, a center at x
    // = -2 and half size 0.5 give -0.5, so it is out; half size 1.5 gives 0.5 and it stays. A box
    // near a corner of the view can pass although it is outside, which costs time but loses
    // nothing.
    bool Sees(const glm::vec3& center, const glm::vec3& half) const {
        for (int i = 0; i < 6; ++i)
            if (glm::dot(glm::vec3(planes[i]), center) + planes[i].w + glm::dot(reach[i], half) < 0)
                return false;
        return true;
    }
    glm::vec4 planes[6];
    glm::vec3 reach[6];
};

}  // namespace

// The objects on the graphics card. They are made by Open when the first camera is drawn with a
// context, not in the constructor, which may run without one.
struct SceneRenderer::Gpu {
    GpuHandle frame, instances, poses, nothing, shadowMap, shadowBuffer, shadowProgram, skyProgram;

    void Open(Properties& globals) {
        using enum GpuHandle::Kind;
        frame = GpuHandle(Buffer);
        instances = GpuHandle(Buffer);
        poses = GpuHandle(Buffer);
        nothing = GpuHandle(VertexArray);
        shadowProgram = Gl::Program((Pose::kSource + std::string(kShadowVertex)).c_str(), kShadowFragment);
        // Binding 1 is where DrawItems puts the pose; the frame block has binding 0.
        glUniformBlockBinding(shadowProgram.Id(), glGetUniformBlockIndex(shadowProgram.Id(), "Pose"), 1);
        skyProgram = Gl::Program(kSkyVertex, kSkyFragment);
        shadowMap = GpuHandle(GpuHandle::Kind::Texture);
        glBindTexture(GL_TEXTURE_2D, shadowMap.Id());
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, kShadowSide, kShadowSide);
        // The compare mode makes a shadow sampler return the result of the depth test instead of
        // the depth itself.
        for (auto [name, value] : {std::pair{GL_TEXTURE_MIN_FILTER, GL_LINEAR},
                                   {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                   {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE},
                                   {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE},
                                   {GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE}})
            glTexParameteri(GL_TEXTURE_2D, GLenum(name), value);
        shadowBuffer = GpuHandle(Framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, shadowBuffer.Id());
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowMap.Id(), 0);
        // Materials without a texture get one white pixel, which leaves their color as it is when
        // multiplied. A texture that was set in the globals before is kept.
        if (!globals.GetTexture("_MainTex")) {
            Image pixel({1, 1});
            pixel.pixels.assign(4, 255);
            globals.Set("_MainTex", std::make_shared<Engine::Texture>(std::move(pixel)));
        }
    }

    static int Place(const GpuHandle& program, const char* name) {
        return glGetUniformLocation(program.Id(), name);
    }

    void DrawSky(const glm::mat4& viewProjection, const Environment& environment) {
        // With the depth test off no depth is written either, so the whole scene can be drawn over
        // the sky afterwards.
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        glUseProgram(skyProgram.Id());
        glm::mat4 back = glm::inverse(viewProjection);
        glUniformMatrix4fv(Place(skyProgram, "back"), 1, false, &back[0][0]);
        glUniform4fv(Place(skyProgram, "top"), 1, &environment.skyTop.x);
        glUniform4fv(Place(skyProgram, "horizon"), 1, &environment.skyHorizon.x);
        glBindVertexArray(nothing.Id());
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }

    // Equal neighbours go to the card together. `prepare` sets the state for the first of them.
    template <class F>
    void DrawItems(const std::vector<Item>& items, size_t firstInstance, F prepare) {
        // No item has this index, so the first one always binds its pose.
        uint32_t pose = ~0u;
        for (size_t start = 0, end; start < items.size(); start = end) {
            const Item& item = items[start];
            // Only neighbours are compared, so the list must be sorted for this to save calls. The
            // fields themselves are compared and not the keys, because keys drop high bits of the
            // numbers.
            for (end = start + 1; end < items.size(); ++end) {
                const Item& next = items[end];
                if (next.mesh != item.mesh || next.material != item.material || next.range != item.range ||
                    next.mirrored != item.mirrored || next.pose != item.pose)
                    break;
            }
            prepare(item);
            if (item.pose != pose) {
                pose = item.pose;
                // The offset must be a multiple of the card's uniform buffer alignment. A pose has
                // 48 rows of 16 bytes, 768 in all, which is a multiple of 256; another number of
                // joints must keep to this.
                glBindBufferRange(GL_UNIFORM_BUFFER, 1, poses.Id(), pose * sizeof(Pose), sizeof(Pose));
            }
            // A mirrored matrix reverses the winding of triangles, so without this the wrong sides
            // would be culled.
            glFrontFace(item.mirrored ? GL_CW : GL_CCW);
            item.mesh->Bind();
            glBindBuffer(GL_ARRAY_BUFFER, instances.Id());
            // The draw call takes no first instance, so the attributes are pointed at the start of
            // this group each time. The divisor of 1 moves them on once per instance, not per
            // vertex.
            for (int row = 0; row < 3; ++row) {
                glEnableVertexAttribArray(kInstanceAttribute + row);
                glVertexAttribDivisor(kInstanceAttribute + row, 1);
                glVertexAttribPointer(kInstanceAttribute + row, 4, GL_FLOAT, false, sizeof(Instance),
                                      reinterpret_cast<void*>((firstInstance + start) * sizeof(Instance) +
                                                              row * sizeof(glm::vec4)));
            }
            Mesh::Range range = item.mesh->RangeAt(item.range);
            glDrawElementsInstanced(GL_TRIANGLES, GLsizei(range.count), GL_UNSIGNED_INT,
                                    reinterpret_cast<void*>(range.first * sizeof(uint32_t)),
                                    GLsizei(end - start));
        }
    }
};

SceneRenderer::SceneRenderer() : _gpu(std::make_unique<Gpu>()) {
    globals.Set("_Color", kWhite);
    globals.Set("_Opacity", 1.f);
    globals.Set("_MainTex_ST", glm::vec4(1, 1, 0, 0));
}
SceneRenderer::~SceneRenderer() = default;

void SceneRenderer::Add(Renderer& renderer) {
    renderer._index = _renderers.size();
    _renderers.push_back(&renderer);
}

// The last renderer moves into the gap, so removing takes the same time however long the list is,
// but changes its order. The renderer must be in the list, as its index is used unchecked. If it
// is the last itself, the first two steps change nothing.
void SceneRenderer::Remove(Renderer& renderer) {
    _renderers.back()->_index = renderer._index;
    _renderers[renderer._index] = _renderers.back();
    _renderers.pop_back();
}

void Light::OnEnable() {
    _scene = Scope().GetOrAdd<SceneRenderer>();
    _scene->Add(*this);
}
void Light::OnDisable() {
    if (_scene) _scene->Remove(*this);
}

// Searched from the back, so where stages are nested or overlap the one added to the list last
// wins. Null stands for everything outside the stages.
const SceneRenderer::Stage* SceneRenderer::StageOf(const Node& node) const {
    const auto stage = std::find_if(_stages.rbegin(), _stages.rend(),
                                    [&node](const Stage* stage) { return node.IsBelow(*stage->root); });
    return stage == _stages.rend() ? nullptr : *stage;
}
// A stage counts only if some camera stands in it, so one without a camera doesn't hide the rest
// of the scene.
const SceneRenderer::Stage* SceneRenderer::OnScreen() const {
    const auto stage = std::find_if(_stages.rbegin(), _stages.rend(), [this](const Stage* stage) {
        return std::ranges::any_of(_cameras,
                                   [&](const Camera* camera) { return StageOf(camera->Host()) == stage; });
    });
    return stage == _stages.rend() ? nullptr : *stage;
}

// Of equally bright lights the first in the list wins. A stage without a light of its own takes
// what Sun() finds.
Light* SceneRenderer::Sun(const Stage* stage) const {
    Light* brightest = nullptr;
    for (Light* light : _lights)
        if (StageOf(light->Host()) == stage && (!brightest || light->intensity > brightest->intensity))
            brightest = light;
    return brightest || !stage ? brightest : Sun();
}

// A tagged camera wins at once, even if it draws into its own target; otherwise it is the first
// one that draws to the screen. Draw sorts the list by depth, so the order can change with it.
Camera* SceneRenderer::MainCamera() const {
    Camera* first = nullptr;
    const Stage* stage = OnScreen();
    for (Camera* camera : _cameras) {
        if (StageOf(camera->Host()) != stage) continue;
        if (camera->Host().tag == "MainCamera") return camera;
        if (!first && !camera->target) first = camera;
    }
    return first;
}

SceneRenderer::Hit SceneRenderer::HitTest(const Ray& ray, uint32_t layers) const {
    Hit nearest{.distance = std::numeric_limits<float>::max()};
    for (Renderer* renderer : _renderers) {
        if (!renderer->solid || !(layers >> renderer->Host().Layer() & 1) ||
            !renderer->WorldBounds().Hit(ray, nearest.distance))
            continue;
        const glm::mat4 toLocal = glm::inverse(renderer->Place());
        // The direction is not normalized again, so a distance means the same along both rays. At
        // scale 2 a direction of length 1 becomes 0.5 long, and a point 3 steps away is still 3
        // steps away; this is why distances of different renderers can be compared.
        const Ray local{glm::vec3(toLocal * glm::vec4(ray.origin, 1)), glm::mat3(toLocal) * ray.direction};
        auto hit = renderer->Shape()->HitTest(local);
        // Normals go through the transposed inverse, which keeps them upright on the surface even
        // when the scale is uneven.
        if (hit && hit->distance < nearest.distance)
            nearest = {renderer, hit->distance, ray.At(hit->distance),
                       glm::normalize(glm::transpose(glm::mat3(toLocal)) * hit->normal)};
    }
    return nearest;
}

// Dense screens are drawn with fewer pixels: a target of 160 on a screen of 320 gives 0.5, and a
// renderScale of 0.8 makes that 0.4. An unknown density counts as 1, and a coarse screen is not
// scaled up.
float SceneRenderer::ScreenScale() const {
    const float dots = _device ? _device->dotsPerInch : 0;
    return (dots > 0 ? std::min(float(targetDpi) / dots, 1.f) : 1) * pipeline.renderScale;
}

void SceneRenderer::Draw(Texture& screen) {
    screenSize = screen.Size();
    auto earlier = [](const Camera* a, const Camera* b) { return a->depth < b->depth; };
    // An insertion sort in place: each camera is rotated to just behind those of lower or equal
    // depth. Equal depths keep their order, and a list that is already sorted hardly costs
    // anything.
    for (auto next = _cameras.begin(); next != _cameras.end(); ++next)
        std::rotate(std::upper_bound(_cameras.begin(), next, *next, earlier), next, next + 1);
    const float scale = ScreenScale();
    const glm::ivec2 size = glm::max(glm::ivec2(glm::ceil(glm::vec2(screenSize) * scale)), 1);
    const int samples = pipeline.antiAlias ? 4 : 1;
    // At full scale or more the cameras draw straight into the screen. The smaller target is kept
    // between frames and made anew only when its size or samples change.
    if (scale >= 1)
        _scaled = nullptr;
    else if (!_scaled || _scaled->Size() != size || _scaled->Samples() != samples)
        _scaled = Texture::CreateTarget(size, samples);
    Texture& target = _scaled ? *_scaled : screen;
    if (GpuHandle::HasContext()) {
        glBindFramebuffer(GL_FRAMEBUFFER, target.SampledFramebuffer());
        glDisable(GL_SCISSOR_TEST);
        glClearColor(paper.r, paper.g, paper.b, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    bool drawn = false;
    const Stage* stage = OnScreen();
    // The callbacks of a camera may remove or destroy cameras, which would upset a loop over
    // _cameras. The loop runs over references instead and tests each one when its turn comes.
    _turns.assign(_cameras.begin(), _cameras.end());
    for (const Ref<Camera>& camera : _turns) {
        if (!camera || !camera->IsLive()) continue;
        if (!camera->target && StageOf(camera->Host()) != stage) continue;
        drawn |= !camera->target;
        Draw(*camera, camera->target ? *camera->target : target);
    }
    if (!GpuHandle::HasContext()) return;
    // A camera's Draw resolves its target itself. If none drew to the screen, the paper color
    // still has to be resolved here.
    if (!drawn) target.Resolve();
    if (!_scaled) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.Framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen.Framebuffer());
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, screenSize.x, screenSize.y, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

void SceneRenderer::Collect(Camera& camera, const Light* sun) {
    _seen.clear();
    _casters.clear();
    // Entry 0 is the pose at rest, for renderers that have none; the rest is filled anew for each
    // camera.
    _poses.resize(1);
    const Pose* lastPose = nullptr;
    const Frustum frustum(camera.Projection() * camera.View());
    const glm::vec3 eye = camera.Host().Position(), forward = camera.Host().Forward();
    const bool shadows = sun && sun->shadowStrength > 0 && camera.shadows && pipeline.shadows;
    for (Renderer* renderer : _renderers) {
        if (!(camera.cullingMask >> renderer->Host().Layer() & 1)) continue;
        const Bounds& bounds = renderer->WorldBounds();
        if (bounds.IsEmpty()) continue;
        const glm::vec3 center = bounds.Center(), half = bounds.max - center;
        const bool seen = frustum.Sees(center, half);
        // What is out of view can still throw a shadow into it, so casters are chosen by distance
        // alone, measured to the near side of the sphere around their bounds.
        const bool casts = shadows && renderer->castsShadow &&
                           glm::distance(center, eye) - glm::length(half) < _look->shadowDistance;
        if (!seen && !casts) continue;
        if (seen) {
            renderer->_seen = uint64_t(Loop().clock.frame) + 1;
            // Must come before Shape and Place are read below, so that a shape that turns with the
            // camera is drawn as it stands now.
            renderer->Face(camera);
        }
        Mesh* mesh = renderer->Shape();
        const Pose* pose = renderer->Stance();
        // The parts of a figure share one entry as long as they follow each other in the list; a
        // pose that comes back after another is copied again.
        if (pose && pose != lastPose) _poses.push_back(*(lastPose = pose));
        const uint32_t place = pose ? uint32_t(_poses.size() - 1) : 0;
        const bool mirrored = glm::determinant(glm::mat3(renderer->Place())) < 0;
        for (uint32_t range = 0; range < mesh->RangeCount(); ++range) {
            const Material* material = renderer->SharedMaterial(range).get();
            Item item{0, renderer, mesh, material, range, place, mirrored};
            // Bit 0 is mirrored, bits 1 to 8 the range and bits 9 to 34 the mesh, so equal shapes
            // end up side by side. Mesh 3, range 2, not mirrored gives 3 * 512 + 2 * 2 = 1540.
            const uint64_t shape = uint64_t(mesh->Number() & 0x3FFFFFF) << 9 | (range & 0xFF) << 1 | mirrored;
            if (material->IsTransparent()) {
                const float distance = std::max(glm::dot(center - eye, forward), 0.f);
                // Bit 63 puts transparent items behind all opaque ones. Then comes the order,
                // moved from -128..127 to 0..255, then the distance, far ones first, and last the
                // place in the list to settle ties. The bits of floats that aren't negative sort
                // like integers: 2.0 is 0x40000000 and 1.0 is 0x3F800000, and subtracting them
                // turns the order round. This is why the distance is held at 0 or more.
                item.key = 1ull << 63 |
                           uint64_t(std::clamp(material->order + renderer->order, -128, 127) + 128) << 55 |
                           uint64_t(0x7FFFFFFFu - std::bit_cast<uint32_t>(distance)) << 24 |
                           (_seen.size() & 0xFFFFFF);
            } else {
                // The material stands above the shape, in bits 35 to 62, as changing it costs the
                // most calls in DrawScene.
                item.key = uint64_t(material->Number() & 0xFFFFFFF) << 35 | shape;
                // The shadow pass doesn't look at materials. Without them in the item and the key,
                // equal meshes of different materials are drawn together.
                if (casts) {
                    _casters.push_back(item);
                    _casters.back().key = shape;
                    _casters.back().material = nullptr;
                }
            }
            if (seen) _seen.push_back(item);
        }
    }
    // Instances follow the sorted lists, first those seen and then the casters, so DrawShadows
    // starts at _seen.size(). Three rows are enough, since the fourth of such a matrix is 0, 0, 0,
    // 1.
    _instances.clear();
    for (std::vector<Item>* items : {&_seen, &_casters}) {
        std::sort(items->begin(), items->end(), [](const Item& a, const Item& b) { return a.key < b.key; });
        for (const Item& item : *items) {
            const glm::mat4 rows = glm::transpose(item.renderer->Place());
            _instances.push_back({{rows[0], rows[1], rows[2]}});
        }
    }
}

void SceneRenderer::PlaceShadows(const Light& sun, const glm::vec3& eye) {
    // 0 means no shadows to Upload and Draw, and it stays so if the method returns early because
    // no caster is near enough.
    _shadowTexel = 0;
    const glm::mat4 view = glm::mat4_cast(glm::conjugate(sun.Host().Rotation()));
    Bounds lit;
    for (const Item& item : _casters) lit.Add(item.renderer->WorldBounds().Transformed(view));
    const glm::vec3 around = view * glm::vec4(eye, 1);
    // Only the sides are cut to the shadow distance. The depth keeps its full length, so that a
    // caster far up towards the sun isn't lost.
    for (int axis = 0; axis < 2; ++axis) {
        lit.min[axis] = std::max(lit.min[axis], around[axis] - _look->shadowDistance);
        lit.max[axis] = std::min(lit.max[axis], around[axis] + _look->shadowDistance);
        if (lit.min[axis] > lit.max[axis]) return;
    }
    // Grows in steps and moves by whole texels, so that the edges of shadows keep still.
    const glm::vec3 size = lit.Size();
    // Rounds up to a power of 1.25: a size of 10 becomes 10.2 with the margin, and then 1.25 to
    // the 11th, about 11.64. The least size of 0.01 keeps the logarithm finite.
    const float side =
        std::pow(1.25f, std::ceil(std::log(std::max({size.x, size.y, 0.01f}) * 1.02f) / std::log(1.25f)));
    _shadowTexel = side / kShadowSide;
    const glm::vec2 center = glm::round(glm::vec2(lit.Center()) / _shadowTexel) * _shadowTexel;
    // The extra hundredth of the side in depth keeps casters off the clipping planes and the range
    // above zero when they are all flat.
    _shadowMatrix = glm::orthoLH_NO(center.x - side / 2, center.x + side / 2, center.y - side / 2,
                                    center.y + side / 2, lit.min.z - side * 0.01f, lit.max.z + side * 0.01f) *
                    view;
}

// Without a sun, light comes from above.
static glm::vec4 Towards(const Light* sun) { return {sun ? -sun->Host().Forward() : glm::vec3(0, 1, 0), 0}; }

void SceneRenderer::Upload(const Camera& camera, const Light* sun, const glm::mat4& viewProjection) {
    const Environment& look = *_look;
    // A texel above 0 implies casters, and those are collected only with a sun, so sun isn't read
    // here when it is null. The least fog length avoids a division by zero.
    const FrameBlock frame{
        .viewProjection = viewProjection,
        .shadowMatrix = _shadowMatrix,
        .cameraPosition = glm::vec4(camera.Host().Position(), 1),
        .lightDirection = Towards(sun),
        .lightColor = sun ? sun->color * sun->intensity : glm::vec4(0),
        .ambientSky = look.ambientSky,
        .ambientGround = look.ambientGround,
        .fogColor = glm::vec4(glm::vec3(look.fogColor), look.fog ? look.fogColor.a : 0),
        .fogRange = {look.fogStart, 1 / std::max(look.fogEnd - look.fogStart, 1e-3f), 0, 0},
        .shadow = {_shadowTexel > 0 ? sun->shadowStrength : 0, _shadowTexel * 2, 1.f / kShadowSide, 0},
        .time = glm::vec4(float(Loop().clock.gameTime)),
    };
    glBindBuffer(GL_UNIFORM_BUFFER, _gpu->frame.Id());
    glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _gpu->frame.Id());
    glBindBuffer(GL_ARRAY_BUFFER, _gpu->instances.Id());
    glBufferData(GL_ARRAY_BUFFER, _instances.size() * sizeof(Instance), _instances.data(), GL_STREAM_DRAW);
    glBindBuffer(GL_UNIFORM_BUFFER, _gpu->poses.Id());
    glBufferData(GL_UNIFORM_BUFFER, _poses.size() * sizeof(Pose), _poses.data(), GL_STREAM_DRAW);
    // Clearing obeys the scissor and the depth mask, so both must be reset before the targets are
    // cleared.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
    glDepthMask(true);
}

void SceneRenderer::DrawShadows() {
    glBindFramebuffer(GL_FRAMEBUFFER, _gpu->shadowBuffer.Id());
    glViewport(0, 0, kShadowSide, kShadowSide);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    // Both sides of a triangle cast, so open meshes throw whole shadows. The polygon offset pushes
    // the depths away from the light a little, against surfaces that shadow themselves.
    glDisable(GL_CULL_FACE);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    glUseProgram(_gpu->shadowProgram.Id());
    glUniformMatrix4fv(Gpu::Place(_gpu->shadowProgram, "shadowMatrix"), 1, false, &_shadowMatrix[0][0]);
    _gpu->DrawItems(_casters, _seen.size(), [](const Item&) {});
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void SceneRenderer::DrawScene() {
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _gpu->shadowMap.Id());
    Shader* shader = nullptr;
    const Material* material = nullptr;
    _gpu->DrawItems(_seen, 0, [&](const Item& item) {
        // Groups that differ only in mesh, range or pose reuse the state already set for their
        // material.
        if (item.material == material) return;
        material = item.material;
        Shader* next = (material->shader ? material->shader : Shader::Lit()).get();
        if (next != shader) next->Use();
        shader = next;
        // Textures of the material start at unit 1, because unit 0 holds the shadow map.
        shader->Apply(*material, globals, 1);
        auto set = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
        const bool transparent = material->IsTransparent();
        set(GL_CULL_FACE, !material->twoSided);
        set(GL_BLEND, transparent);
        // Transparent items are tested against depth but don't write it, or they would hide others
        // that are drawn after them.
        glDepthMask(!transparent);
        // Colors are expected to be multiplied by their alpha already. Additive ones leave the
        // alpha of the target as it was.
        if (material->blend == Material::Blend::Additive)
            glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
        else
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    });
    // Leaves the state as later drawing needs it: a depth mask left off would also stop the next
    // clearing of depth.
    glDepthMask(true);
    glFrontFace(GL_CCW);
    glActiveTexture(GL_TEXTURE0);
    glBindVertexArray(0);
}

void SceneRenderer::Draw(Camera& camera, Texture& target) {
    // The callbacks may destroy the camera, so it is tested after each one that is followed by
    // more work.
    const Ref<Camera> alive = camera;
    camera.beforeDraw.Run();
    if (!alive) return;
    const Stage* stage = StageOf(camera.Host());
    _look = stage ? &stage->look : &environment;
    const Light* sun = Sun(stage);
    globals.Set("_MainLightPosition", Towards(sun));
    Collect(camera, sun);
    if (_casters.empty())
        _shadowTexel = 0;
    else
        PlaceShadows(*sun, camera.Host().Position());
    // Up to here nothing needs a context, so IsVisible and both callbacks work without one too.
    if (!GpuHandle::HasContext()) return camera.afterDraw.Run();

    if (!_gpu->frame.IsAlive()) _gpu->Open(globals);
    // The top row of a texture comes first, so the picture is drawn upside down.
    const glm::mat4 viewProjection =
        glm::scale(glm::mat4(1), {1, -1, 1}) * (camera.Projection() * camera.View());
    Upload(camera, sun, viewProjection);
    if (_shadowTexel > 0) DrawShadows();

    glBindFramebuffer(GL_FRAMEBUFFER, target.SampledFramebuffer());
    glViewport(0, 0, target.Size().x, target.Size().y);
    const Color& back = camera.background;
    // Multiplied by alpha, to agree with the blending in DrawScene.
    glClearColor(back.r * back.a, back.g * back.a, back.b * back.a, back.a);
    if (camera.clear != Camera::Clear::Nothing)
        glClear(GL_DEPTH_BUFFER_BIT | (camera.clear == Camera::Clear::Color ? GL_COLOR_BUFFER_BIT : 0));
    if (camera.clear == Camera::Clear::Sky) _gpu->DrawSky(viewProjection, *_look);
    // The callback may draw on its own and change the state, so the target, the viewport and the
    // depth mask are set again.
    if (!camera.cleared.Empty()) {
        camera.cleared.Run();
        if (!alive) return;
        glBindFramebuffer(GL_FRAMEBUFFER, target.SampledFramebuffer());
        glViewport(0, 0, target.Size().x, target.Size().y);
        glDepthMask(true);
    }
    DrawScene();
    target.Resolve();
    camera.afterDraw.Run();
}

}  // namespace Engine
