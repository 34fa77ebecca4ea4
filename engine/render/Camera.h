#pragma once

#include "engine/core/Component.h"
#include "engine/render/Bounds.h"
#include "engine/render/Color.h"

#include <glm/vec2.hpp>

namespace Engine {

class SceneRenderer;
class Texture;

// Looks along its node's forward axis. Viewport points run from 0 to 1, screen points in pixels, both from
// the bottom left; their z is the distance in front of the camera.
class Camera : public Component {
public:
    enum class Clear : uint8_t { Sky, Color, Depth, Nothing };

    float fieldOfView = 60;  // degrees, from bottom to top
    float nearClip = 0.3f, farClip = 1000;
    bool orthographic = false;
    float orthographicSize = 5;  // half the height of what it sees
    std::optional<float> fixedAspect;
    std::optional<glm::mat4> fixedProjection;

    uint32_t cullingMask = ~0u;  // a bit for each layer
    float depth = 0;             // cameras with a lower one draw first
    Clear clear = Clear::Sky;
    Color background = kBlack;
    bool shadows = true;
    std::shared_ptr<Texture> target;  // null: the screen

    HandlerList<> beforeDraw, afterDraw;
    // For drawing of one's own into the target, before anything solid is there. Needs a graphics context.
    HandlerList<> cleared;

    // The first enabled camera that draws to the screen; one whose node is tagged "MainCamera" goes first.
    // May be null.
    static Camera* Main(Container& scope);

    // Draws into the target now, also when the camera is disabled.
    void Render();

    glm::ivec2 PixelSize() const;
    float Aspect() const;
    glm::mat4 View() const;
    glm::mat4 Projection() const;

    glm::vec3 WorldToViewport(const glm::vec3& point) const;
    glm::vec3 ViewportToWorld(const glm::vec3& point) const;
    glm::vec3 WorldToScreen(const glm::vec3& point) const { return WorldToViewport(point) * Pixels(); }
    glm::vec3 ScreenToWorld(const glm::vec3& point) const { return ViewportToWorld(point / Pixels()); }
    // Starts at the near plane.
    Ray ViewportRay(glm::vec2 point) const;
    Ray ScreenRay(glm::vec2 point) const { return ViewportRay(point / glm::vec2(PixelSize())); }

    void OnEnable() override;
    void OnDisable() override;

private:
    SceneRenderer& Scene() const;
    glm::vec3 Pixels() const { return {PixelSize(), 1}; }

    mutable Ref<SceneRenderer> _scene;
};

}  // namespace Engine
