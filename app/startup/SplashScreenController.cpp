/*
 * Plays the children of the slides node one by one under a cover that clears and closes again, 2.8
 * seconds each by default, then destroys its own node.
 */
#include "app/startup/SplashScreenController.h"

#include "engine/device/Files.h"
#include "runtime/assets/AssetBundleProvider.h"

namespace Orvex {

void SplashScreenController::OnCreate() {
    static constexpr double kWeek = 604'800;
    Play();
    // Clears old bundles only where Files is installed. The limit is 7 times 86,400 seconds.
    if (Scope().Find<Files>()) Scope().Make<OrvexAssetBundleProvider>()->DeleteUnused(kWeek);
}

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
