/*
 * Lays a coloured panel over the world and passes a matching desaturation to the renderer. FadeIn
 * and FadeOut only choose a goal; Blend runs there from the look shown at the moment, and Show
 * applies each step and records it in _look.
 */
#include "world/camera/FullScreenDim.h"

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
    const bool there = _state == FadeState::Faded;
    // When not fully there, it takes the new colour at once and blends only the fade. A faded one
    // keeps its state and blends the colours.
    if (!there) {
        _state = FadeState::FadingIn;
        _look.color = color;
        _look.desaturation = desaturation;
    }
    Blend({color, desaturation, 1}, duration, FadeState::Faded);
}

void FullScreenDim::FadeOut(float duration) {
    if (_state == FadeState::Disabled) return;
    _state = FadeState::FadingOut;
    Blend({_look.color, _look.desaturation, 0}, duration, FadeState::Disabled);
}

void FullScreenDim::Blend(Look to, float duration, FadeState end) {
    _tween.Kill();
    // Starting from a copy of the current look lets a fade turn round halfway without a jump.
    _tween = Animate(*this, duration, [this, from = _look, to](float t) {
        Show({glm::mix(from.color, to.color, t), glm::mix(from.desaturation, to.desaturation, t),
              glm::mix(from.fade, to.fade, t)});
    });
    _tween.OnComplete([this, end] { _state = end; });
}

void FullScreenDim::Show(const Look& look) {
    _look = look;
    // The fade scales the colour's own alpha: 0.73 at half fade gives 0.365.
    _panel->SetFill(look.color * Color(1, 1, 1, look.fade));
    _panel->Host().SetActive(look.fade > 0);
    Scope().GetOrAdd<SceneRenderer>().globals.Set("GlobalDimDesaturation", look.desaturation * look.fade);
}

}  // namespace Orvex
