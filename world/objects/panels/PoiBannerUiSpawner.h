#pragma once

#include "engine/core/Scoped.h"

namespace Engine {
class Node;
}

namespace Orvex {

class PoiBannerUi;
struct GPSInRangeSignal;
struct ShowPOIInfo;

// The banner of the place that the player is in; one at a time.
class PoiBannerUiSpawner : public Service {
public:
    void OnCreate() override;

private:
    void OnEnter(const GPSInRangeSignal& signal);
    void OnLeave();
    void OnShowInfo(const ShowPOIInfo& signal);

    Inject<Node> _scene;
    Ref<Node> _canvas;
    Ref<PoiBannerUi> _current;
};

}  // namespace Orvex
