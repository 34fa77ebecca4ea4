/*
 * Wraps an engine camera whose mask lets nothing of the scene through, so that its picture comes
 * from the draw function, run by the camera's cleared handlers. Both kinds are built alike; the
 * snapshot one is then disabled and draws through ForceRender. Until SetTarget gives another, the
 * target is a picture of 128 by 1.
 */
#include "sightframe/kit/VirtualCamera.h"

#include "engine/render/Camera.h"
#include "engine/render/Texture.h"

namespace Sightframe {

VirtualCamera::VirtualCamera(Container& scope, std::function<void()> draw, float renderOrder)
    : _root(Node::MakeRoot(scope, "__real_camera__")), _realCamera(_root->Add<Camera>()) {
    _realCamera.target = Texture::CreateTarget({128, 1});
    _realCamera.cullingMask = 0;
    _realCamera.clear = Camera::Clear::Nothing;
    _realCamera.depth = renderOrder;
    _realCamera.cleared.Add(std::move(draw));
    // The handlers keep this, so the object must stay at its address; the factories hand it out by
    // pointer.
    _realCamera.beforeDraw.Add([this] { OnPreRender.Run(*this); });
    _realCamera.afterDraw.Add([this] { OnPostRender.Run(*this); });
}

std::unique_ptr<VirtualCamera> VirtualCamera::CreateContinousVirtualCamera(Container& scope,
                                                                           std::function<void()> draw,
                                                                           float renderOrder) {
    return std::unique_ptr<VirtualCamera>(new VirtualCamera(scope, std::move(draw), renderOrder));
}
std::unique_ptr<VirtualCamera> VirtualCamera::CreateSnapshotVirtualCamera(Container& scope,
                                                                          std::function<void()> draw,
                                                                          float renderOrder) {
    auto camera = CreateContinousVirtualCamera(scope, std::move(draw), renderOrder);
    camera->_realCamera.SetEnabled(false);
    return camera;
}

void VirtualCamera::ForceRender() { _realCamera.Render(); }
void VirtualCamera::SetTarget(std::shared_ptr<Texture> target) { _realCamera.target = std::move(target); }

}  // namespace Sightframe
