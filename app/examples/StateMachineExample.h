#pragma once

#include "engine/ui/Widgets.h"
#include "runtime/StateMachine.h"

namespace Orvex {

// Shows developers how a StateMachine is used: somebody's health follows the mood.
class StateMachineExample : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override { _moods.Update(); }

private:
    enum class Mood { Calm, Happy, Sad };
    void AddHealth(float more);

    Slot<Label> _health{this, "health"};
    Slot<Picture> _happyIndicator{this, "happyIndicator"}, _sadIndicator{this, "sadIndicator"};
    Slot<Button> _calmButton{this, "calmButton"}, _happyButton{this, "happyButton"};
    Slot<Button> _sadButton{this, "sadButton"};
    Utils::StateMachine<Mood> _moods;
    float _healthValue = 50;
};

}  // namespace Orvex
