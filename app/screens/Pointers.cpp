/*
 * Turns touches into handler runs: DetectPointerOver keeps flags that can be read between events,
 * while TouchGesture holds on to one finger by its id and checks on each update what lies under
 * it.
 */
#include "app/screens/Pointers.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

void DetectPointerOver::OnPointerEnter(const Touch&) {
    if (!enabled) return;
    _isTouching = true;
    // Cleared here and not on exit, so what the finger did can still be read after it has left.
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

void TouchGesture::OnTouchBegan() {
    // Further fingers are ignored until this one is lifted or slides off.
    if (_primaryPointer) return;
    _primaryPointer = Touches().back().id;
    Touched.Run();
}
void TouchGesture::OnTouchEnded(const Touch& touch) {
    if (_primaryPointer == touch.id) _primaryPointer.reset();
}
void TouchGesture::OnUpdate() {
    if (!_primaryPointer) return;
    auto touch = std::find_if(Touches().begin(), Touches().end(),
                              [&](const Touch& touch) { return touch.id == _primaryPointer; });
    const Node* over = Ui::In(Scope()).input->gestures->Hit(touch->position);
    if (over && over->IsBelow(Host())) return Touching.Run();
    _primaryPointer.reset();
    Released.Run();
}

}  // namespace Orvex
