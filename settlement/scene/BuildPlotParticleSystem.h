#pragma once

#include "engine/motion/Tween.h"
#include "engine/render/MeshRenderer.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

// Rays of light that rise from a plot while the player looks for a place to build.
class BuildPlotParticleSystem : public Component {
public:
    void ShowParticles();
    void HideParticles();
    bool IsShown() const { return _isShown; }

    void OnCreate() override;

private:
    void Grow(float size);

    Inject<BoardKit> _kit;
    Ref<Node> _rays;
    Tween _size, _turn;
    bool _isShown = false;
};

}  // namespace Orvex
