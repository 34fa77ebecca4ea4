/*
 * Shows a crate that flies towards the camera, lands and shrinks away. Play dresses it through
 * SetResource, then starts tweens on four nested nodes at once: one travels, one turns, one
 * stretches, one hops, so no two of these motions write to the same transform. The nodes are built
 * on first use and kept for later calls.
 */
#include "world/effects/CollectibleTradeboxVisuals.h"

#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/math/Random.h"
#include "world/effects/TokenModels.h"

namespace Orvex {

void CollectibleTradeboxVisuals::SetResource(Resource::ResourceType resource) {
    if (!_root) {
        _root = Host().AddChild("Way");
        _pivot = _root->AddChild("Turn");
        _scale = _pivot->AddChild("Size");
        _box = _scale->Create<MeshRenderer>();
    }
    _box->mesh = Crate(TokenOf(resource), resource == Resource::FABLED);
    _box->Host().SetActive(true);
}

Task<> CollectibleTradeboxVisuals::Play(Resource::ResourceType resource) {
    SetResource(resource);
    // Tweens left over from an earlier call would write over the starting pose set below.
    for (Node* part : {_root.Get(), _pivot.Get(), _scale.Get(), &_box->Host()}) KillTweensOf(part);
    _pivot->SetLocalRotation(FromEuler({0, 180, 0}));
    _root->SetLocalPosition({0, 0, 0});
    _scale->SetLocalScale({0.25f, 0, 0.25f});
    if (const auto* camera = Camera::Main(Scope())) {
        glm::vec3 eye = camera->Host().Position();
        // Levelled to the root's own height, so that Forward, and with it the flight of 12 units,
        // stays horizontal.
        eye.y = _root->Position().y;
        _root->LookAt(eye);
    }
    Move(*_root, _root->Position() + _root->Forward() * 12.f, 0.7f).SetEase(Ease::OutQuad);
    RotateLocal(*_pivot, FromEuler({0, OrvRandom::Range(-15.f, 15.f), 0}), 0.7f).SetEase(Ease::OutQuad);
    Sequence(*this)
        .Append(Scale(*_scale, {0.5f, 1, 0.5f}, 0.25f).SetEase(Ease::OutQuad))
        .Append(Scale(*_scale, {1, 0.5f, 1}, 0.35f).SetEase(Ease::InQuad))
        .Append(Scale(*_scale, {1, 1, 1}, 0.35f).SetEase(Ease::OutBack))
        .Run();
    Sequence(*this)
        .Append(MoveLocal(_box->Host(), {0, 10, 0}, 0.35f).SetEase(Ease::OutQuad))
        .Append(MoveLocal(_box->Host(), {0, 0, 0}, 0.7f).SetEase(Ease::OutBounce))
        .Run();
    // The hop lasts longest, 0.35 + 0.7 = 1.05 s, so the crate rests for about 0.95 s.
    co_await Seconds(2);
    co_await Scale(*_scale, {0, 0, 0}, 0.25f);
    _box->Host().SetActive(false);
}

}  // namespace Orvex
