/*
 * Darkens the board and takes some of its colour, except for chosen nodes. These move to a layer
 * that the first camera leaves out and a second one draws on top. Darken fades the shade through
 * Apply, while the focus methods move nodes in and out of that layer.
 */
#include "settlement/scene/Spotlight.h"

#include "engine/core/Node.h"
#include "engine/render/Shapes.h"
#include "runtime/data/Layers.h"

namespace Orvex {

static constexpr PropertyId kDesaturation = "_GlobalDimDesaturation", kFade = "_GlobalDimFade";

void Spotlight::OnCreate() {
    Camera& camera = *Host().Get<Camera>();
    constexpr uint32_t kFocus = 1u << Layers::SettlementViewDice;
    camera.cullingMask = ~kFocus;
    // What is in focus is drawn by a second camera, over a shade that hangs before the first one.
    _front = Host().Create<Camera>();
    // The lens has to match the first camera's, or what is in focus would be drawn out of place on
    // the board.
    _front->fieldOfView = camera.fieldOfView;
    _front->nearClip = camera.nearClip;
    _front->farClip = camera.farClip;
    _front->depth = camera.depth + 1;
    _front->clear = Camera::Clear::Depth;
    _front->cullingMask = kFocus;
    _shade = Host().Create<MeshRenderer>();
    _shade->mesh = std::make_shared<Mesh>(Shapes::Quad({40, 40}));
    const auto shade = Material::Unlit(Rgb(0x0C1526));
    shade->blend = Material::Blend::Transparent;
    shade->order = 127;
    shade->twoSided = true;
    _shade->SetMaterial(shade);
    _shade->castsShadow = _shade->solid = false;
    _shade->Host().SetLocalPosition({0, 0, camera.nearClip + 1});
    camera.beforeDraw.Add(*this, &Spotlight::TakeColors);
    camera.afterDraw.Add(*this, [this] { SetColorLoss(_dimBefore); });
    Apply(0);
}

void Spotlight::TakeColors() {
    constexpr float kLoss = 0.5f;
    _dimBefore = {_renderer->globals.Float(kDesaturation), _renderer->globals.Float(kFade)};
    // Fade becomes 1, so the earlier loss is folded into one number: 0.8 at fade 0.5 counts as
    // 0.4, and the stronger of the two wins. Restoring both after the draw spares the second
    // camera.
    SetColorLoss({std::max(_dimBefore.x * _dimBefore.y, kLoss * _alpha / kDark), 1});
}
void Spotlight::SetColorLoss(glm::vec2 dim) {
    _renderer->globals.Set(kDesaturation, dim.x);
    _renderer->globals.Set(kFade, dim.y);
}

void Spotlight::Apply(float alpha) {
    _alpha = alpha;
    _shade->SharedMaterial()->Set("_Opacity", alpha);
    _shade->SetEnabled(alpha > 0);
    // Even without any shade the second camera must run while something is in focus, as the first
    // one doesn't draw it.
    _front->SetEnabled(alpha > 0 || !_focused.empty());
}
void Spotlight::Darken(float alpha, float seconds) {
    _wanted = alpha;
    _fade.Kill();
    _fade = Animate(*this, _alpha, alpha, seconds, [this](float now) { Apply(now); });
}

void Spotlight::Release() {
    // Nodes go to the default layer, whatever they had before; those already gone are skipped.
    for (const Ref<Node>& node : _focused)
        if (node) node->SetLayer(Layers::Default, true);
    _focused.clear();
}
void Spotlight::SetFocus(std::span<Node* const> things) {
    if (things.empty()) return;
    Release();
    AddFocus(things);
}
void Spotlight::AddFocus(std::span<Node* const> things) {
    if (things.empty()) return;
    // A shade that is already there keeps its strength.
    if (_focused.empty() && !IsDark()) Darken();
    for (Node* thing : things) {
        thing->SetLayer(Layers::SettlementViewDice, true);
        _focused.emplace_back(thing);
    }
    _front->SetEnabled(true);
}
void Spotlight::Clear() {
    Release();
    Lighten();
}

}  // namespace Orvex
