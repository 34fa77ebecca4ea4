#pragma once

#include "app/screens/Screen.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class CommonSkipButton;
class TotemsController;

// Says what comes out of the fog.
class FogOfWarDiscoveredUi : public ScreenFor<MapEntity> {
public:
    void OnCreate() override;
    void OnOpen(const MapEntity& entity) override;
    void OnBackKey() override {}  // it ends by itself

private:
    void OnSkipReveal();

    Slot<Label> _discovered{this, "discovered"};
    Slot<Button> _skipButton{this, "skipButton"};
    Inject<CommonSkipButton> _skip;
    Inject<TotemsController> _totems;
};

}  // namespace Orvex
