/*
 * Swings the size and colour of a text by one number, the glow: 0 is the look it started with, 1
 * the peak. DoAnimate loops it; StopAnimation leads it back to 0.
 */
#include "app/widgets/TextPulser.h"

#include "engine/core/Node.h"

namespace Orvex {

void TextPulser::Show(float glow) {
    _glow = glow;
    if (auto* text = Host().Get<Graphic>()) {
        text->SetColor(glm::mix(_startColor, LerpColor, glow));
        text->SetFontSize(_startSize + GrowAmount * glow);
    }
}

void TextPulser::DoAnimate(float singlePulse) {
    const auto* text = Host().Get<Graphic>();
    if (!text || _pulse.Running()) return;
    // Must precede the two reads below, or a half-grown size could become the new base.
    _return.Complete();
    _startSize = text->GetStyle().text.size;
    _startColor = text->GetColor();
    _pulse = Animate(*this, singlePulse, [this](float t) { Show(t); });
    _pulse.SetEase(Ease::InQuad).SetLoops(-1, Engine::Loop::Yoyo);
}

void TextPulser::StopAnimation() {
    if (!_pulse.Running()) return;
    _pulse.Kill();
    _return = Animate(*this, _glow, 0.f, 1, [this](float glow) { Show(glow); });
}

}  // namespace Orvex
