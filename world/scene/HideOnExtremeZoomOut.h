#pragma once

#include "engine/render/Renderer.h"

namespace Orvex {

class Map;

// Hides things that would only litter the map from far away.
class HideOnExtremeZoomOut : public Component {
public:
    std::vector<Ref<Renderer>> renderers;
    void OnUpdate() override;

private:
    Inject<Map> _map;
    bool _isHidden = false;
};

}  // namespace Orvex
