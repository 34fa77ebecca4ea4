#pragma once

#include "engine/core/HandlerList.h"
#include "engine/core/Node.h"

namespace Engine {
class Camera;
class Texture;
}  // namespace Engine

namespace Sightframe {
using namespace Engine;

// A camera that sees nothing: it draws what it is told to, into a picture of its own, before all cameras with
// a higher order.
class VirtualCamera {
public:
    // With every frame.
    static std::unique_ptr<VirtualCamera> CreateContinousVirtualCamera(Container& scope,
                                                                       std::function<void()> draw,
                                                                       float renderOrder);
    // Only when asked to.
    static std::unique_ptr<VirtualCamera> CreateSnapshotVirtualCamera(Container& scope,
                                                                      std::function<void()> draw,
                                                                      float renderOrder);

    HandlerList<VirtualCamera&> OnPreRender, OnPostRender;
    void ForceRender();
    void SetTarget(std::shared_ptr<Texture> target);

private:
    VirtualCamera(Container& scope, std::function<void()> draw, float renderOrder);

    const Own<Node> _root;
    Camera& _realCamera;
};

}  // namespace Sightframe
