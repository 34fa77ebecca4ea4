#include "app/startup/SplashScreenController.h"

namespace Orvex {

void SplashScreenController::OnCreate() { Play(); }

Task<> SplashScreenController::Play() {
    const std::vector<Node*> slides = _slides->Host().Children();
    for (Node* slide : slides) slide->SetActive(false);
    for (Node* slide : slides) {
        slide->SetActive(true);
        co_await Fade(*_cover, 0, 0.4f);
        co_await Seconds(Delay);
        co_await Fade(*_cover, 1, 0.4f);
        slide->SetActive(false);
    }
    Host().Destroy();
}

}  // namespace Orvex
