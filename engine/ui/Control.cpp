/*
 * Tells whether a control can be used and shows how it gives way to a finger. Draw eases _give
 * first and hands it to the transform before the graphic is painted. Button::Click, from a touch
 * or from code, makes the same check before sound and handlers.
 */
#include "engine/ui/Control.h"

#include "engine/audio/Audio.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Style.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Engine {

bool Control::CanBeUsed() const {
    return _interactable && IsLive() && CanvasGroup::AllAllow(&Transform(), &CanvasGroup::Interactable);
}

bool Control::IsSelected() const { return _ui.input->Selected() == this; }

void Control::PlaySound(const std::string& sound) const {
    if (sound.empty()) return;
    if (auto* audio = Scope().Find<Audio>()) audio->Post("play_" + sound);
}

void Control::Approach(float& value, float to, float perSecond) const {
    // Covers the same share in the same time at any frame rate: 30 over 1/60 s closes about 39% of
    // the gap.
    value += (to - value) * (1 - std::exp(-perSecond * Loop().clock.realDelta));
    // The curve never quite arrives by itself.
    if (std::abs(to - value) < 0.001f) value = to;
}

void Control::Draw(Painter& painter) {
    Approach(_give, _pressed ? 1 : 0, 30);
    Transform()._sunk = 0.7f * _style.Side() * _give;
    Transform()._press = _style.Side() > 0 ? 1 : 1 - 0.04f * _give;
    Graphic::Draw(painter);
    if (_pressed && _style.fill.a > 0) painter.Rectangle(PieceArea(), {0, 0, 0, 0.1f}, _style.radius);
}
// What can't be used now is washed out: seen through, it would take on the colour of what lies behind.
void Control::DrawAbove(Painter& painter) {
    if (LooksResting() && _style.fill.a > 0)
        painter.Rectangle(PieceArea(), _ui.theme->FindColor("veil").value_or(kClear), _style.radius);
}

void Button::Click() {
    if (!CanBeUsed()) return;
    PlaySound(_style.sound);
    Clicked.Run();
}

}  // namespace Engine
