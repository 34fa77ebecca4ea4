#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class CameraOrbitController;
class GameMasterTemplateUpdate;

// Switches between a map that turns with the player and one that lies still. On the map, turning comes back
// after a while.
class CompassController : public Component {
public:
    void OnCreate() override;
    void OnStart() override;
    void OnLateUpdate() override;

private:
    void Toggle();
    void OnOpenScreen(const OpenScreenSignal& signal);
    Task<> FollowAgain();

    Slot<Button> _compassButton{this, "compassButton"};
    Slot<Picture> _needle{this, "needle"};
    Inject<CameraOrbitController> _camera;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Task<> _return;
    bool _isOnMap = false;
    float _shownAngle = 0;
};

}  // namespace Orvex
