/*
 * Drives a panel and the renderer's globals from one look. FadeIn and FadeOut set the state and
 * give Blend a goal; its tween passes each step to Show, and the final state comes only on
 * completion. Blend starts from the look shown last, so a fade turned round halfway goes on from
 * its present strength.
 */
#include "world/effects/FullScreenDim.h"

#include "engine/render/SceneRenderer.h"
#include "engine/ui/Canvas.h"

namespace Orvex {

void FullScreenDim::OnJoin() {
    auto& canvas = Host().GetOrAdd<Canvas>();
    canvas.SetOrder(-100);  // behind all screens
    canvas.SetTouchable(false);
    _panel = Host().Create<Panel>();
    _panel->SetStyle("screen");
    _panel->Host().AsRect()->Fill();
    Show(_look);
}

void FullScreenDim::FadeIn(const Color& color, float desaturation, float duration) {
    // Unless fully there, the new colour is taken at once and only the strength blends. If it is
    // there, the state stays Faded and colour, desaturation and strength all blend.
    const bool there = _state == FadeState::Faded;
    if (!there) {
        _state = FadeState::FadingIn;
        _look = {color, desaturation, _look.GlobalDimFade};
    }
    Blend({color, desaturation, 1}, duration, FadeState::Faded);
}

void FullScreenDim::FadeOut(float duration) {
    if (_state == FadeState::Disabled) return;
    _state = FadeState::FadingOut;
    Blend({_look.GlobalDimColor, _look.GlobalDimDesaturation, 0}, duration, FadeState::Disabled);
}

void FullScreenDim::Blend(DimmingSettingsAsset to, float duration, FadeState end) {
    // The old tween goes first, else two would write the look in the same frames.
    _tween.Kill();
    _tween = Animate(*this, duration, [this, from = _look, to](float t) {
        Show({glm::mix(from.GlobalDimColor, to.GlobalDimColor, t),
              glm::mix(from.GlobalDimDesaturation, to.GlobalDimDesaturation, t),
              glm::mix(from.GlobalDimFade, to.GlobalDimFade, t)});
    });
    _tween.OnComplete([this, end] { _state = end; });
}

void FullScreenDim::Show(const DimmingSettingsAsset& look) {
    _look = look;
    // The fade scales the colour's own alpha: 0.6 at half fade is drawn with 0.3.
    _panel->SetFill(look.GlobalDimColor * Color(1, 1, 1, look.GlobalDimFade));
    _panel->Host().SetActive(look.GlobalDimFade > 0);
    look.ApplyTo(Scope().GetOrAdd<SceneRenderer>().globals);
}

}  // namespace Orvex
