#pragma once

#include "engine/ui/Widgets.h"
#include "guide/TutorialHandController.h"

namespace Orvex {

// Shows developers all that the hand can do, again and again.
class DemoTutorialHand : public Component {
public:
    void OnCreate() override;
    void OnStart() override { Play(); }
    void OnUpdate() override;

private:
    Task<> Play();

    Slot<Element> _button1{this, "button1"}, _button2{this, "button2"};
    Slot<Element> _sliderPos1{this, "sliderPos1"}, _sliderPos2{this, "sliderPos2"};
    Ref<TutorialHandController> _hand;
    Ref<Node> _worldObject;
};

}  // namespace Orvex
