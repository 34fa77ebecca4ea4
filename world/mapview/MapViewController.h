#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ImageWrapper.h"
#include "engine/ui/Gestures.h"
#include "world/mapview/MapOutpostInternalView.h"
#include "world/mapview/MapOutpostPin.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;

// A map of the whole world, with the player and the places where they have been. It goes on without an end.
class MapViewController : public Screen {
public:
    void OnCreate() override;
    void OnLateUpdate() override;

    // Pins that would lie on each other become one with a number.
    void UpdatePinCombine();

private:
    void FillWithPictures();
    void AddPins();
    Node& AddPin(std::string name, glm::vec2 place);
    void CenterOnPlayer(float seconds);
    void SetStep(int step);
    void ZoomTo(float scale);
    void GlideTo(int step);
    void Drag();
    void Press();

    Slot<Element> _land{this, "land"}, _zoomOrigin{this, "zoomOrigin"};
    Slot<ImageWrapper> _mapTransform{this, "mapTransform"};
    Slot<Slider> _mapSlider{this, "mapSlider"};
    Slot<Button> _closeButton{this, "closeButton"}, _zoomMaxButton{this, "zoomMaxButton"},
        _zoomMinButton{this, "zoomMinButton"}, _settlementsButton{this, "settlementsButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Slot<MapOutpostInternalView> _internalView{this, "internalView"};
    Inject<Corvane::Platform::Mimeo::DeviceManager> _deviceManager;
    Inject<PlayerInventoryUpdate> _inventory;

    Ref<TransformGesture> _screenTransformGesture;
    Ref<PressGesture> _pressGesture;
    Ref<CanvasGroup> _gridCanvas;
    Ref<Node> _playerPin;
    glm::vec2 _startPlayerPinPos{0};
    std::vector<Ref<MapOutpostPin>> _outposts;
    float _desiredDistance = 1;  // the scale that fingers ask for
    int _step = 16;
    double _lastPress = -1;
    bool _inDoubleTapZoomMode = false;
};

}  // namespace Orvex
