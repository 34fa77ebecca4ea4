/*
 * Shows the top part for Top and Both, the bottom for Both.
 */
#include "world/objects/totems/TotemFrameOverlayUi.h"

namespace Orvex {

void TotemFrameOverlayUi::SetMode(VisualMode mode) {
    _top->Show(mode != VisualMode::Off);
    _bottom->Show(mode == VisualMode::Both);
}

}  // namespace Orvex
