#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Darkens the world behind what lies over it, and takes away its colours.
class FullScreenDim : public Component {
public:
    enum class FadeState { Disabled, FadingIn, Faded, FadingOut };

    static constexpr Color kColor{0.34f, 0.24f, 0.2f, 0.73f};
    static constexpr float kDesaturation = 0.25f;

    void OnJoin() override;

    void FadeIn(float duration) { FadeIn(kColor, kDesaturation, duration); }
    void FadeIn(const Color& color, float duration) { FadeIn(color, kDesaturation, duration); }
    // One that is there already only changes its looks.
    void FadeIn(const Color& color, float desaturation, float duration);
    void FadeOut(float duration);
    FadeState State() const { return _state; }

private:
    struct Look {
        Color color = kColor;
        float desaturation = kDesaturation, fade = 0;
    };
    void Blend(Look to, float duration, FadeState end);
    void Show(const Look& look);

    Ref<Panel> _panel;
    Look _look;
    FadeState _state = FadeState::Disabled;
    Tween _tween;
};

}  // namespace Orvex
