#pragma once

#include "engine/core/Scoped.h"
#include "engine/render/Bounds.h"
#include "engine/render/Material.h"

#include <glm/vec2.hpp>

namespace Engine {

class Camera;
class Device;
class Light;
class Node;
class Renderer;
struct Pose;

// The look of the world beyond its objects.
struct Environment {
    Color skyTop = Rgb(0x74BFEA), skyHorizon = Rgb(0xE3F2F8);
    Color ambientSky = Rgb(0xA3AEC2), ambientGround = Rgb(0x77706E);
    bool fog = false;
    Color fogColor = Rgb(0xE3F2F8);
    float fogStart = 100, fogEnd = 1000;
    float shadowDistance = 250;  // from the camera
};

// How much is put into drawing; each class of devices has its own.
struct RenderPipelineAsset {
    float renderScale = 1;  // of the pixels that the screen's cameras would draw, along each side
    bool antiAlias = true, shadows = true;
};

// Draws what all cameras see: `scope.GetOrAdd<SceneRenderer>().Draw(target)`. Without a graphics context it
// only finds out what is visible.
class SceneRenderer : public Service {
public:
    SceneRenderer();
    ~SceneRenderer() override;

    Environment environment;
    Properties globals;
    Color paper = kBlack;  // what the screen is where no camera draws
    glm::ivec2 screenSize{1080, 1920};  // taken over from the target
    RenderPipelineAsset pipeline;
    int targetDpi = 150;  // the screen's cameras draw no more dots an inch

    // Every enabled camera: into its own target, or else into this one.
    void Draw(Texture& screen);
    void Draw(Camera& camera, Texture& target);

    // A part of the scene with cameras, lights and a look of its own. The last one that has a camera is alone
    // on the screen. Without a light it is lit by that of the world.
    struct Stage {
        Node* root = nullptr;
        Environment look;
    };
    // Null for the world.
    const Stage* StageOf(const Node& node) const;
    const Stage* OnScreen() const;

    Camera* MainCamera() const;
    Light* Sun(const Stage* stage = nullptr) const;

    struct Hit {
        Renderer* renderer = nullptr;
        float distance = 0;
        glm::vec3 point{0}, normal{0, 1, 0};
        explicit operator bool() const { return renderer; }
    };
    // The nearest visible surface on a layer of the mask.
    Hit HitTest(const Ray& ray, uint32_t layers = ~0u) const;

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    void Add(Camera& camera) { _cameras.push_back(&camera); }
    void Remove(Camera& camera) { std::erase(_cameras, &camera); }
    void Add(Light& light) { _lights.push_back(&light); }
    void Remove(Light& light) { std::erase(_lights, &light); }
    void Add(const Stage& stage) { _stages.push_back(&stage); }
    void Remove(const Stage& stage) { std::erase(_stages, &stage); }

private:
    struct Gpu;
    struct Item {
        uint64_t key;
        const Renderer* renderer;
        Mesh* mesh;
        const Material* material;
        uint32_t range, pose;
        bool mirrored;
    };
    struct Instance {
        glm::vec4 rows[3];
    };

    float ScreenScale() const;
    void Collect(Camera& camera, const Light* sun);
    void PlaceShadows(const Light& sun, const glm::vec3& eye);
    void Upload(const Camera& camera, const Light* sun, const glm::mat4& viewProjection);
    void DrawShadows();
    void DrawScene();

    std::vector<Renderer*> _renderers;
    std::vector<Camera*> _cameras;
    std::vector<Light*> _lights;
    std::vector<const Stage*> _stages;
    std::vector<Ref<Camera>> _turns;  // a camera's handler may switch off any

    // For the camera that draws now.
    const Environment* _look = &environment;
    std::vector<Item> _seen, _casters;
    std::vector<Instance> _instances;  // of both, in this order
    std::vector<Pose> _poses;          // the first one bends nothing
    glm::mat4 _shadowMatrix{1};
    float _shadowTexel = 0;  // in the world; 0 without shadows
    std::shared_ptr<Texture> _scaled;
    std::unique_ptr<Gpu> _gpu;
    Inject<Device> _device{Need::Optional};
};

}  // namespace Engine
