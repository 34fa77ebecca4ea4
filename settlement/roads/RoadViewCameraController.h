#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class CameraOrbitController;
class InventoryManager;

// The button that leads to the roads of all settlements. It slides in from the side.
class RoadViewConfirmationDialogue : public Component {
public:
    bool IsOpened() const { return _isOpened; }
    void OpenDialogue();
    void CloseDialogue();
    void OnCreate() override;

private:
    void Slide(bool in);

    Slot<Button> _confirmButton{this, "worldRoadsButton"};
    Inject<InventoryManager> _inventoryManager;
    bool _isOpened = false;
    Tween _slide;
};

// Offers it to whoever looks at the map from far away.
class RoadViewCameraController : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Inject<CameraOrbitController> _camera;
    Ref<RoadViewConfirmationDialogue> _dialogue;
    bool _isWorldView = false;
};

}  // namespace Orvex
