/*
 * Ties three buttons to three moods of a state machine: Happy adds one point of health per second,
 * Sad takes one away, and Calm leaves it alone.
 */
#include "app/examples/StateMachineExample.h"

namespace Orvex {

void StateMachineExample::OnCreate() {
    const auto addMood = [this](Mood mood, Slot<Picture>& indicator, float change) {
        indicator->Hide();
        // The indicator can be captured by reference because it is a member of this component,
        // while change is a parameter and has to be copied.
        _moods.AddState(
            mood, [&indicator] { indicator->Show(); },
            [this, change] { AddHealth(change * Loop().clock.delta); }, [&indicator] { indicator->Hide(); });
    };
    _moods.AddState(Mood::Calm);
    addMood(Mood::Happy, _happyIndicator, 1);
    addMood(Mood::Sad, _sadIndicator, -1);

    _calmButton->Clicked.Add(*this, [this] { _moods.ChangeState(Mood::Calm); });
    _happyButton->Clicked.Add(*this, [this] { _moods.ChangeState(Mood::Happy); });
    _sadButton->Clicked.Add(*this, [this] { _moods.ChangeState(Mood::Sad); });
    _moods.ChangeState(Mood::Calm);
    // Adds nothing, but writes the starting 50 to the label.
    AddHealth(0);
}

void StateMachineExample::AddHealth(float more) {
    _healthValue = std::clamp(_healthValue + more, 0.f, 100.f);
    _health->SetText(std::to_string(int(_healthValue)));
}

}  // namespace Orvex
