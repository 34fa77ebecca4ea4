/*
 * Switches totem mode on from a button and starts the grant of a first totem when there is none.
 * The mode signals keep the button's look in step with the controller, while Introduce waits in
 * the background until it may point the player here.
 */
#include "world/objects/totems/TotemProfileButtonUi.h"

#include "app/screens/TapLimiter.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/effects/ScreenFlight.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

void TotemProfileButtonUi::OnCreate() {
    const auto show = [this](bool active) {
        _on->Show(active), _off->Show(!active);
        _button->SetInteractable(!active);
    };
    On<TotemModeActivated>([show] { show(true); });
    On<TotemModeDeactivated>([show] { show(false); });
    // The signals report changes alone, so the state at creation has to be read once.
    show(_totems->IsTotemModeActivated());
    _button->Clicked.Add(*this, &TotemProfileButtonUi::OnClick);
    _introduction = Introduce();
}

Task<> TotemProfileButtonUi::Introduce() {
    // Looks again once a second, because these conditions can change long after the button was
    // created.
    while (!_totems->IsIntroductionDue() || _totems->IsTotemModeActivated() || _totems->IsLoading())
        co_await Seconds(1);
    _quests->StartTutorialStep(MainTutorialSteps::TOTEM);
    ScreenFlight flight{.icon = "totem", .size = 220, .start = {0.5f, 0.6f}};
    flight.to.element = _button->Transform();
    co_await Fly(*_effects, std::move(flight));
    _hand = _modules->Hand(_button->Host());
}

void TotemProfileButtonUi::OnClick() {
    if (!_taps->IsTapReady()) return;
    // The task is stopped before the hand is ended, or it could still put up a new hand after the
    // tap.
    _introduction.Stop();
    _hand.End();
    _telemetry->RecordTime<TotemPlayerProfileTapTelemetryProto>();
    // The order matters: activation is tried first, and a totem that exists but can't be entered
    // right now must not lead to another grant.
    if (_totems->ActivateTotemMode() || _totems->MainTotemPieceController() ||
        !_totems->IsTotemFeatureAvailable())
        return;
    _totems->GrantTotemTokenAndPlace();
    _introduction = Introduce();  // should it come to nothing
}

}  // namespace Orvex
