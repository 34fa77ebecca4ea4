#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/Graphic.h"

namespace Orvex {

// The head of the game's second character, a sheep, in three dimensions. It looks after the player's finger.
class SettingsTolkaController : public Picture {
public:
    float Smooth = 7;    // how fast it turns
    float Distance = 6;  // from the camera to where the finger is; the head is at 10
    float Offset = 0;    // degrees that it holds its head aslant

    SettingsTolkaController();
    // Looks at that point of the screen.
    void Math(float x, float y);
    const glm::quat& Rotation() const { return _head->LocalRotation(); }

    void OnCreate() override;
    void OnUpdate() override;
    glm::vec2 Measure(float) override { return {360, 360}; }

private:
    void DrawHead();

    // A scene of its own, in even light.
    Container _scope;
    Own<Node> _studio;
    Ref<Node> _head;
    Ref<Camera> _camera;
    std::shared_ptr<Texture> _picture;
    glm::quat _targetRotation;
    uint32_t _drawn = 0;  // the head's place when it was drawn
};

}  // namespace Orvex
