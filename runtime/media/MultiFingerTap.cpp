/*
 * Counts touches by exactly the required number of fingers and runs ClickEvent at the last tap
 * needed.
 */
#include "runtime/media/MultiFingerTap.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

void MultiFingerTap::OnStart() { Ui::In(Scope()).input->TouchesBegan.Add(*this, &MultiFingerTap::OnTouches); }

void MultiFingerTap::OnTouches(int fingers) {
    if (fingers != RequiredFingers) return;
    _tapTime = 0;
    if (++_taps < RequiredTaps) return;
    _taps = 0;
    ClickEvent.Run();
}

// Each counted tap restarts the time; too long a pause drops the series.
void MultiFingerTap::OnUpdate() {
    if (_taps > 0 && (_tapTime += Loop().clock.delta) > MaxTimeBetweenTaps) _taps = 0;
}

}  // namespace Orvex
