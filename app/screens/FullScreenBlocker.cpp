/*
 * Keeps a list of those who block the screen and shows a touch-swallowing cover while it isn't
 * empty.
 */
#include "app/screens/FullScreenBlocker.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Gestures.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

void FullScreenBlocker::OnJoin() {
    // The highest order there is, so the cover lies above dialogs too.
    Host().GetOrAdd<Canvas>().SetOrder(std::numeric_limits<int>::max());
    _cover = Host().AddChild("cover", false).Add<TouchArea>();
    _cover->Transform().Fill();
}
void FullScreenBlocker::OnCreate() { On(&FullScreenBlocker::OnBlockScreen); }

void FullScreenBlocker::OnBlockScreen(const BlockScreenSignal& signal) {
    if (signal.Enable) {
        // One entry per request: a holder that blocks twice has to release twice.
        _holders.push_back(signal.Holder);
    } else {
        auto held = std::find(_holders.begin(), _holders.end(), signal.Holder);
        if (held != _holders.end()) _holders.erase(held);
    }
    Refresh(!signal.Enable);
}
void FullScreenBlocker::OnUpdate() {
    // A holder that was destroyed without releasing leaves an empty reference; dropping it keeps
    // the screen from staying blocked.
    if (std::erase(_holders, nullptr)) Refresh(true);
}

// The world's gestures follow the latest signal, not the count.
void FullScreenBlocker::Refresh(bool gestures) {
    _cover->Show(!_holders.empty());
    Ui::In(Scope()).input->gestures->SetEnabled(gestures);
}

}  // namespace Orvex
