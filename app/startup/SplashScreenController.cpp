#include "app/startup/SplashScreenController.h"

#include "engine/motion/Tween.h"

namespace Orvex {

void SplashScreenController::OnCreate() { Play(); }

Task<> SplashScreenController::Play() {
    const auto fade = [this](float from, float to) {
        return Animate(*this, from, to, 0.4f, [this](float alpha) { _cover->SetAlpha(alpha); });
    };
    for (Element* slide : {_makerSlide.Get()}) {
        slide->Show();
        co_await fade(1, 0);
        co_await Seconds(Delay);
        co_await fade(0, 1);
        slide->Hide();
    }
    Host().Destroy();
}

}  // namespace Orvex
