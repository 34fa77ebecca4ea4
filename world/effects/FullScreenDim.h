#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "world/effects/Atmospheres.h"

namespace Orvex {

// Darkens the world behind what lies over it, and takes away its colours.
class FullScreenDim : public Component {
public:
    enum class FadeState { Disabled, FadingIn, Faded, FadingOut };

    void OnJoin() override;

    // As what nobody looks at is dimmed, but for what is said here.
    void FadeIn(float duration) { FadeIn(Unfocused().GlobalDimColor, duration); }
    void FadeIn(const Color& color, float duration) {
        FadeIn(color, Unfocused().GlobalDimDesaturation, duration);
    }
    // One that is there already only changes its looks.
    void FadeIn(const Color& color, float desaturation, float duration);
    void FadeOut(float duration);
    FadeState State() const { return _state; }

private:
    const DimmingSettingsAsset& Unfocused() const { return _atmospheres->dimmings.at("unfocused"); }
    void Blend(DimmingSettingsAsset to, float duration, FadeState end);
    void Show(const DimmingSettingsAsset& look);

    Inject<Atmospheres> _atmospheres;
    Ref<Panel> _panel;
    DimmingSettingsAsset _look;
    FadeState _state = FadeState::Disabled;
    Tween _tween;
};

}  // namespace Orvex
