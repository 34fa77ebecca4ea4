#pragma once

#include "sightframe/networking/ARNetworking.h"

namespace Engine {
class MeshRenderer;
}

namespace Sightframe {

// Marks where a map of the surroundings begins, in a bright colour of its own.
class ARMapController : public Component {
public:
    void VisualizeMap(const ARMap& map);

private:
    Ref<MeshRenderer> _marker;
};

// Marks all maps of the session, once this device knows where it is among the others.
class ARMapVisualizationRenderer : public Component {
public:
    void OnCreate() override;

private:
    void Show(const Maps& maps);

    Inject<ARSession> _hub;
    Inject<ARNetworking> _networking;
    std::map<Guid, Ref<ARMapController>> _mapLookup;
    bool _mapVisibility = false;
};

}  // namespace Sightframe
