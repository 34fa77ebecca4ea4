#include "world/objects/totems/TotemProfileButtonUi.h"

#include "app/screens/TapLimiter.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

void TotemProfileButtonUi::OnCreate() {
    const auto show = [this](bool active) {
        _on->Show(active), _off->Show(!active);
        _button->SetInteractable(!active);
    };
    On<TotemModeActivated>([show] { show(true); });
    On<TotemModeDeactivated>([show] { show(false); });
    show(_totems->IsTotemModeActivated());
    _button->Clicked.Add(*this, &TotemProfileButtonUi::OnClick);
}

void TotemProfileButtonUi::OnClick() {
    if (!_taps->IsTapReady()) return;
    _telemetry->RecordTime<TotemPlayerProfileTapTelemetryProto>();
    if (!_totems->ActivateTotemMode() && !_totems->MainTotemPieceController() &&
        _totems->IsTotemFeatureAvailable())
        _totems->GrantTotemTokenAndPlace();
}

}  // namespace Orvex
