/*
 * Builds and animates the place of the treasure: a ground that catches shadows, a mound with a
 * cross, and a chest that stays hidden until it is dug up. RefreshAnchor fits the place to the
 * tracked ground, RevealChest plays the digging, and OnLateUpdate turns the chest to the head that
 * RevealChest has stored. Chest, body and lid are nested nodes, so facing, shaking and opening
 * don't overwrite one another.
 */
#include "ar/hunt/TreasurePlane.h"

#include "app/widgets/ChestModel.h"
#include "ar/hunt/HuntModels.h"
#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/render/ModelKit.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"
#include "runtime/media/SoundManager.h"
#include "sightframe/kit/MatrixUtils.h"
#include "sightframe/kit/records/ARAnchor.h"
#include "world/effects/Effects.h"

namespace Orvex {

// Lets the shadows of things fall on the real ground, and is nothing else.
static std::shared_ptr<Material> Shadows() {
    // Darkness becomes opacity: where Sunlit() is 1 the alpha is 0 and the camera picture shows
    // through, where it is 0 the alpha is 0.62.
    auto material = std::make_shared<Material>(std::make_shared<Shader>(
        "vec4 Surface(vec4 color) { return vec4(0.09, 0.08, 0.14, (1.0 - Sunlit()) * 0.62); }"));
    material->blend = Material::Blend::Transparent;
    return material;
}

void TreasurePlane::OnCreate() {
    auto& ground = _kit->Show(Host(), _kit->Model("real ground", [] { return Shapes::Plane({24, 24}); }));
    ground.SetMaterial(Shadows());
    ground.castsShadow = ground.solid = false;
    ground.Host().SetLocalPosition({0, 0.002f, 0});

    _dirtMound = _kit->Show(Host(), _kit->Model("treasure mound", &HuntModels::Mound)).Host();
    _cross = _kit->Show(*_dirtMound, _kit->Model("treasure cross", &HuntModels::Cross)).Host();
    _treasureChest = Host().AddChild("Chest", false);
    _body = _kit->Show(*_treasureChest, _kit->Model("treasure chest", &ModelShapes::Chest)).Host();
    // The half turn sits on the body, below the node that LookAt turns, so it survives each new
    // facing.
    _body->SetLocalRotation(FromEuler({0, 180, 0}));
    _lid = _kit->Show(*_body, _kit->Model("treasure lid", &ModelShapes::ChestLid)).Host();
    _lid->SetLocalPosition(ModelShapes::kChestHinge);
    _cross->SetLocalScale(glm::vec3(0.01f));
    Scale(*_cross, glm::vec3(1), 0.35f).SetEase(Ease::OutBack);
}

void TreasurePlane::RefreshAnchor(const Sightframe::ARPlaneAnchor& plane) {
    Host().SetLocalPosition(Sightframe::MatrixUtils::ToPosition(plane.transform));
    Host().SetLocalRotation(Sightframe::MatrixUtils::ToRotation(plane.transform));
    const glm::vec3 size(plane.extent.x, 1.4f, plane.extent.z);
    // A scale of 1 means that no size has been set yet: the first is taken at once, later ones are
    // grown into. The fixed height of 1.4 keeps even ground of 1 by 1 from looking unset.
    if (_dirtMound->LocalScale() == glm::vec3(1))
        _dirtMound->SetLocalScale(size);
    else
        Scale(*_dirtMound, size, 0.4f);
}

void TreasurePlane::OnLateUpdate() {
    if (!_head) return;
    const glm::vec3 eye = _head->Position();
    // The target is at the chest's own height, so the chest turns without tilting. With the eye at
    // (2, 1.5, 3) and the chest at height 0.06 it looks at (2, 0.06, 3).
    _treasureChest->LookAt({eye.x, _treasureChest->Position().y, eye.z});
}

Task<> TreasurePlane::RevealChest(const Node& head) {
    // Read once, so both bursts rise from the same spot even if the anchor moves in between.
    const glm::vec3 place = Host().Position();
    const Spray earth{.colors = {Rgb(0x8A6242), Rgb(0x6B4A30), Rgb(0xB08860)},
                      .count = 70,
                      .speed = 3.2f,
                      .angle = 40,
                      .seconds = 0.9f,
                      .size = 0.09f,
                      .gravity = 0.9f};
    const Spray gold{.colors = {Rgb(0xF2BC3C), Rgb(0xFFE08A), Rgb(0xFFF6DC)},
                     .count = 110,
                     .speed = 4.2f,
                     .angle = 30,
                     .seconds = 1.5f,
                     .size = 0.07f,
                     .gravity = 0.7f};
    _sound->PlaySfx("wm_bush_of_giving_interaction");
    Scale(*_cross, glm::vec3(0.01f), 0.2f);
    _effects->Burst(place + glm::vec3(0, 0.1f, 0), earth);
    _treasureChest->SetActive(true);
    _head = head;
    // The chest starts below the ground at a fifth of its size. Growing and rising both take half
    // a second, so awaiting the rise covers both.
    _treasureChest->SetLocalPosition({0, -0.4f, 0});
    _treasureChest->SetLocalScale(glm::vec3(0.2f));
    Scale(*_treasureChest, glm::vec3(1.25f), 0.5f).SetEase(Ease::OutBack);
    co_await MoveLocal(*_treasureChest, {0, 0.06f, 0}, 0.5f).SetEase(Ease::OutBack);
    // The body is shaken, not the chest node, whose rotation OnLateUpdate sets anew each frame.
    co_await PunchRotation(*_body, {0, 0, 7}, 0.7f);
    _sound->PlaySfx("gn_success_confetti");
    _effects->Burst(place + glm::vec3(0, 0.5f, 0), gold);
    co_await RotateLocal(*_lid, FromEuler({112, 0, 0}), 0.4f).SetEase(Ease::OutBack);
}

}  // namespace Orvex
