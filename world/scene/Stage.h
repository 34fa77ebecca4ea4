#pragma once

#include "engine/core/Component.h"
#include "engine/render/SceneRenderer.h"

namespace Orvex {

// A scene of one's own over the world: cameras, lights and a look below this node. As long as one of its
// cameras is there, no other one draws to the screen, and its lights shine for it alone. One may begin over
// another; whichever ends first, what is left is as it was.
//   auto& stage = _scene->AddChild("DiceStage").Add<Stage>();
//   stage.Host().Create<Light>();
//   stage.Host().Create<Camera>();
// On a layer of its own, which its camera then sees alone, effects play there as well.
class Stage : public Component {
public:
    enum Place : uint8_t {
        Apart,  // where the world isn't seen
        OnMap,  // places, the player and the ring around them make way
    };
    explicit Stage(Place place = Apart) : _place(place) {}

    // At first that of the world.
    Environment& Look() { return _stage.look; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Inject<SceneRenderer> _renderer;
    SceneRenderer::Stage _stage;
    const Place _place;
};

}  // namespace Orvex
