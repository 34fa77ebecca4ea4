/*
 * Records what a finger does on the area and tells listeners. Flags change before the handlers
 * run, so a handler reads the new state.
 */
#include "app/screens/DetectPointerOver.h"

namespace Orvex {

void DetectPointerOver::OnPointerEnter(const Touch&) {
    if (!enabled) return;
    _isTouching = true;
    // Press and release are remembered per visit: they outlast the finger's leaving and are
    // cleared when it next enters.
    _wasDown = _wasUp = false;
    OnTouchEnter.Run();
}
void DetectPointerOver::OnPointerExit(const Touch&) {
    if (!enabled) return;
    _isTouching = false;
    OnTouchExit.Run();
}
void DetectPointerOver::OnPress(const Touch&) {
    if (!enabled) return;
    _wasDown = true;
    OnTouchDown.Run();
}
void DetectPointerOver::OnRelease(const Touch&) {
    if (!enabled) return;
    _wasUp = true;
    OnTouchUp.Run();
}

}  // namespace Orvex
