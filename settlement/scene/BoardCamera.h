#pragma once

#include <span>

#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "world/scene/Stage.h"

namespace Orvex {

// Looks at a board, which stands on a Stage.
class BoardCamera : public Component {
public:
    // The side from which it looks, in degrees about the vertical.
    float yaw = 0;
    // How far from the middle it stays when the player lets go, and how far from the ground it goes.
    float panRadius = 60, maxDistance = 180;

    // Which part of the screen (0 to 1, from the bottom left) the points have to fill, and how steeply it
    // looks down.
    struct View {
        float pitch = 44;
        glm::vec2 low{0.06f, 0.24f}, high{0.94f, 0.84f};
    };
    // The nearest place from which all points show there; without points it stays. On the board's own ground.
    void Frame(std::span<const glm::vec3> points, const View& view, float seconds,
               Ease ease = Ease::InOutCubic);

    // On the board's own ground.
    struct Pose {
        glm::vec3 place;
        glm::quat way;
    };
    static Pose PoseAt(const glm::vec3& place, const glm::vec3& lookingAt);
    Pose Now() const;
    // Without seconds it is there at once.
    void Glide(const Pose& to, float seconds, Ease ease = Ease::InOutCubic);

    // By the player's fingers: along the ground, and nearer (below 1) or farther. Not while it flies.
    void Pan(glm::vec2 from, glm::vec2 to);
    void Zoom(float factor);

    Ray ScreenRay(glm::vec2 screen) const { return _camera->ScreenRay(screen); }
    // Of the board, as far as that is not the sky.
    std::optional<glm::vec3> GroundAt(glm::vec2 screen) const;
    Camera& Lens() const { return *_camera; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    void MoveTo(const Pose& pose);
    glm::vec3 Target() const;  // what it looks at, on the ground

    Ref<Stage> _stage;
    Ref<Camera> _camera;
    Tween _glide;
    glm::vec3 _back{0};  // its speed on the way there
    bool _isOut = false;
};

}  // namespace Orvex
