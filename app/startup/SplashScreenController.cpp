#include "app/startup/SplashScreenController.h"

#include "engine/motion/Tween.h"

namespace Orvex {

void SplashScreenController::OnCreate() { Play(); }

Task<> SplashScreenController::Play() {
    const std::vector<Node*> slides = _slides->Host().Children();
    const auto fade = [this](float from, float to) {
        return Animate(*this, from, to, 0.4f, [this](float alpha) { _cover->SetAlpha(alpha); });
    };
    for (Node* slide : slides) slide->SetActive(false);
    for (Node* slide : slides) {
        slide->SetActive(true);
        co_await fade(1, 0);
        co_await Seconds(Delay);
        co_await fade(0, 1);
        slide->SetActive(false);
    }
    Host().Destroy();
}

}  // namespace Orvex
