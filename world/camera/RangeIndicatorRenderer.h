#pragma once

#include "engine/motion/Tween.h"
#include "world/camera/WorldTargetController.h"

namespace Engine {
class SceneRenderer;
}

namespace Orvex {

class GPSProvider;
class Map;

// The ring on the ground that shows how far the player reaches, or how far something can be put down.
class RangeIndicatorRenderer : public Component {
public:
    void OnCreate() override;
    void OnLateUpdate() override;

    // In metres.
    void SetRange(float range);
    void SetIsBoosted(bool boosted);
    void ShowRing(bool show) { _ring->SetActive(show); }

private:
    void Refresh();

    Inject<GPSProvider> _gpsProvider;
    Inject<Map> _map;
    Inject<WorldTargetController> _targets;
    Inject<SceneRenderer> _renderer;
    Ref<Node> _ring;
    Tween _growth;
    float _range = 0, _shown = 0;
    bool _isInPlacementMode = false, _isBoosted = false;
};

}  // namespace Orvex
