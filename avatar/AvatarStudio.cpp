/*
 * Keeps a separate scene with its own renderer, light and root node, and draws it from the main
 * loop. Callers hang figures and cameras on stages below that root. Cameras without a target draw
 * into a texture of one pixel.
 */
#include "avatar/AvatarStudio.h"

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"

namespace Orvex {

AvatarStudio::AvatarStudio() : _scope(Loop(), &Scope()), _screen(Texture::CreateTarget({1, 1})) {
    _scope.Single<SceneRenderer>();
    auto& environment = _scope.Get<SceneRenderer>().environment;
    environment.ambientSky = Rgb(0xB4BCCB);
    environment.ambientGround = Rgb(0x8F8782);
    _root = Node::MakeRoot(_scope, "AvatarStudio");
    _root->Create<Light>().Host().SetLocalRotation(FromEuler({42, 205, 0}));
    Loop().draw.Add(*this, &AvatarStudio::Draw);
}

Node& AvatarStudio::AddStage(std::string name) {
    Node& stage = _root->AddChild(std::move(name));
    // The first stage stands at height 200, the second at 400. Heights are not used again.
    stage.SetLocalPosition({0, 200.f * float(++_stages), 0});
    return stage;
}

void AvatarStudio::Draw() {
    if (_root->GetInChildren<Camera>()) _scope.Get<SceneRenderer>().Draw(*_screen);
}

}  // namespace Orvex
