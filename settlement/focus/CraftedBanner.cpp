/*
 * Builds a banner out of five child nodes that all exist from the start and are shown or hidden by
 * scale alone. SetSequencePosition decides how many stand, and Paint and SetLight colour two
 * materials that the parts share. Glow and Dim animate the light through SetLight, so the team
 * colour and the brightness can change in either order without losing each other.
 */
#include "settlement/focus/CraftedBanner.h"

#include "engine/render/Shapes.h"
#include "settlement/scene/BoardKit.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

static constexpr glm::vec3 kCloth{5, 3.4f, 0.2f};

static Mesh Pole() { return Shapes::Cylinder(0.28f, 10, 8).Paint(Rgb(0x8A6242)); }
static Mesh Cloth() { return Shapes::Box(kCloth).Paint(Rgb(0xEFE4CC)); }
static Mesh Pin() { return Shapes::Box({0.5f, 0.5f, 0.9f}).Paint(Rgb(0xE3B54A)); }
// The layers differ in depth so that their faces never coincide: cloth 0.2, stroke 0.3, coat 0.4.
// Each stands out 0.05 beyond the one beneath it, front and back.
static Mesh Stroke() { return Shapes::Box({kCloth.x, kCloth.y * 0.4f, kCloth.z + 0.1f}).Paint(kWhite); }
static Mesh Coat() { return Shapes::Box(kCloth + glm::vec3(0, 0, 0.2f)).Paint(kWhite); }

void CraftedBanner::OnCreate() {
    const glm::vec3 cloth(kCloth.x / 2, 8, 0);
    _plain = Material::Lit(kWhite);
    _paint = Material::Lit(kWhite);
    const auto add = [this](int step, const char* name, Mesh (*make)(), glm::vec3 at) {
        // Both pins pass step 2, so the second finds the node made by the first and they appear
        // together.
        if (!_parts[size_t(step)]) _parts[size_t(step)] = Host().AddChild(name);
        auto& part = _kit->Show(*_parts[size_t(step)], _kit->Model(std::string("banner") + name, make));
        // Steps 0 to 2 keep their own colours; only the stroke and the coat take the team's.
        part.SetMaterial(step < 3 ? _plain : _paint);
        part.Host().SetLocalPosition(at);
    };
    add(0, "Pole", &Pole, {0, 0, 0});
    add(1, "Cloth", &Cloth, cloth);
    for (const float side : {-1.f, 1.f}) add(2, "Pins", &Pin, cloth + glm::vec3(-2.2f, side * 1.3f, 0));
    add(3, "Stroke", &Stroke, cloth);
    add(4, "Coat", &Coat, cloth);
    for (const Ref<Node>& part : _parts) part->SetLocalScale(glm::vec3(0));
}

void CraftedBanner::Paint(Faction::FactionColor faction) {
    _team = TeamColor(faction);
    SetLight(_light);
}

void CraftedBanner::SetSequencePosition(int position) {
    _position = position;
    // Position 2 grows parts 0 and 1 and shrinks the other three; 0 folds up the whole banner.
    for (int i = 0; i < kSteps; ++i) {
        Node& part = *_parts[size_t(i)];
        KillTweensOf(&part);
        Scale(part, glm::vec3(i < position ? 1.f : 0.f), 0.35f)
            .SetEase(i < position ? Ease::OutBack : Ease::InCubic);
    }
}

void CraftedBanner::SetLight(float light) {
    _light = light;
    // A light of 0.5 multiplies red, green and blue by 1.5 and leaves alpha at 1.
    const Color more(glm::vec3(1 + light), 1);
    _plain->Set("_Color", more);
    _paint->Set("_Color", _team * more);
}
void CraftedBanner::Glow(float delay) {
    _lighting.Kill();
    // Starts from the present light, so a Dim that interrupts a Glow goes on without a jump.
    _lighting = Animate(*this, _light, 0.5f, 0.2f, [this](float light) { SetLight(light); }).SetDelay(delay);
}
void CraftedBanner::Dim() {
    _lighting.Kill();
    _lighting = Animate(*this, _light, 0.f, 0.15f, [this](float light) { SetLight(light); });
}

}  // namespace Orvex
