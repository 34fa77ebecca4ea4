/*
 * Follows the first finger that touches it and tells each frame whether that finger is still over
 * its nodes; further fingers are ignored meanwhile.
 */
#include "app/screens/TouchGesture.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

void TouchGesture::OnTouchBegan() {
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
    // A finger that slid off is let go for good; sliding back on does not resume.
    _primaryPointer.reset();
    Released.Run();
}

}  // namespace Orvex
