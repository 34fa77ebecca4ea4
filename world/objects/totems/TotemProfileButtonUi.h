#pragma once

#include "engine/ui/Widgets.h"
#include "guide/ModuleSpawner.h"

namespace Orvex {

class Effects;
class OrvexTelemetry;
class TapLimiter;
class TotemsController;

// Leads to the totem, or gives the player a first one. Pressed in while the player is there.
class TotemProfileButtonUi : public Component {
public:
    void OnCreate() override;

private:
    void OnClick();
    // The totem's picture flies here when players may have one for the first time.
    Task<> Introduce();

    Slot<Button> _button{this, "button"};
    Slot<Element> _on{this, "on"}, _off{this, "off"};
    Inject<Effects> _effects;
    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _quests;
    Inject<TotemsController> _totems;
    Inject<TapLimiter> _taps;
    Inject<OrvexTelemetry> _telemetry;
    Task<> _introduction;
    TutorialHand _hand;
};

}  // namespace Orvex
