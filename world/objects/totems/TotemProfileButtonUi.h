#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class OrvexTelemetry;
class TapLimiter;
class TotemsController;

// Leads to the totem, or gives the player a first one. Pressed in while the player is there.
class TotemProfileButtonUi : public Component {
public:
    void OnCreate() override;

private:
    void OnClick();

    Slot<Button> _button{this, "button"};
    Slot<Element> _on{this, "on"}, _off{this, "off"};
    Inject<TotemsController> _totems;
    Inject<TapLimiter> _taps;
    Inject<OrvexTelemetry> _telemetry;
};

}  // namespace Orvex
