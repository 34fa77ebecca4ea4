/*
 * Holds a small scene with a light, a camera and a stand in a container of its own. Put a mesh on
 * Stand, aim with Look, then call Draw, which turns the stand, not the camera, and renders into
 * one canvas made on the first call.
 */
#include "app/widgets/ModelStudio.h"

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"

namespace Orvex {

ModelStudio::ModelStudio(FrameLoop& loop, int pixels)
    : _loop(loop),
      _begin(loop.clock.realTime),
      _scope(loop),
      _root(Node::MakeRoot(_scope, "studio")),
      _pixels(pixels) {
    _stand = _root->AddChild("stand");
    _root->Create<Light>().Host().SetLocalRotation(FromEuler({48, 40, 0}));
    _camera = _root->Create<Camera>();
    _camera->fieldOfView = 26;
    _camera->fixedAspect = 1;
    _camera->clear = Camera::Clear::Color;
    _camera->background = kClear;
}

double ModelStudio::Age() const { return _loop.clock.realTime - _begin; }

void ModelStudio::Look(const glm::vec3& middle, const glm::vec3& from, float distance) {
    // Only the direction of `from` counts, not its length, but it must not be zero, as it could
    // not be normalized.
    _camera->Host().SetLocalPosition(middle + distance * glm::normalize(from));
    _camera->Host().LookAt(middle);
}

const std::shared_ptr<Texture>& ModelStudio::Draw(float degrees) {
    if (!_canvas) _canvas = Texture::CreateTarget({_pixels, _pixels}, 4);
    _stand->SetLocalRotation(FromEuler({0, degrees, 0}));
    _scope.GetOrAdd<SceneRenderer>().Draw(*_camera, *_canvas);
    return _canvas;
}

}  // namespace Orvex
