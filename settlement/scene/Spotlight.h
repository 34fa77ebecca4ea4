#pragma once

#include <span>

#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"

namespace Orvex {

// Lies between a camera, on whose node it is, and the world. What is in focus stands out bright before it;
// the rest grows dark and loses its colours.
class Spotlight : public Component {
public:
    // In place of what was in focus; the rest grows dark. Without anything it stays as it is.
    void SetFocus(std::span<Node* const> things);
    void SetFocus(Node& thing) { SetFocus(std::array{&thing}); }
    // Beside what is in focus already.
    void AddFocus(std::span<Node* const> things);
    void AddFocus(Node& thing) { AddFocus(std::array{&thing}); }
    // Nothing is in focus, and it grows light again.
    void Clear();

    void Darken(float alpha = kDark, float seconds = 1);
    void Lighten(float seconds = 1) { Darken(0, seconds); }
    bool IsDark() const { return _wanted > 0; }

    void OnCreate() override;

private:
    static constexpr float kDark = 0.55f;
    void Release();
    void Apply(float alpha);
    void TakeColors();
    void SetColorLoss(glm::vec2 dim);

    Inject<SceneRenderer> _renderer;
    Ref<Camera> _front;
    Ref<MeshRenderer> _shade;
    std::vector<Ref<Node>> _focused;
    Tween _fade;
    float _alpha = 0, _wanted = 0;
    glm::vec2 _dimBefore{0};  // how much colour is lost, and what share of that
};

}  // namespace Orvex
