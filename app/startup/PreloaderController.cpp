/*
 * Checks that the needed content files are there, one per frame, and opens the main scene once the
 * splash is over. If one is missing it stops with a message and shows the button, which runs the
 * whole check again.
 */
#include "app/startup/PreloaderController.h"

#include "app/startup/Scenes.h"
#include "app/startup/SplashScreenController.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"

namespace Orvex {

void PreloaderController::OnStart() {
    _startDownloadButton->Clicked.Add(*this, &PreloaderController::Load);
    Load();
}

Task<> PreloaderController::Load() {
    static constexpr const char* kNeeded[] = {"theme.json", "audio.json", "mappings.json", "localization_db"};
    _startDownloadButton->Hide();
    float done = 0;
    for (const char* name : kNeeded) {
        if (!std::filesystem::exists(_files->Shipped() / name)) {
            Log::Error("the game's content lacks " + (_files->Shipped() / name).string());
            _txtProgress->SetText("Assets failed to download!");
            _startDownloadButton->Show();
            co_return;
        }
        // Each of the four files adds 0.125, so the label reads 12, 25, 37 and 50 percent.
        done += 0.5f / float(std::size(kNeeded));
        _txtProgress->SetText(std::to_string(int(done * 100)) + "%");
        _progressBar->SetValue(done);
        co_await NextFrame();
    }
    while (Host().Parent()->GetInChildren<SplashScreenController>()) co_await NextFrame();
    // The splash destroys its own node after its last slide, which ends the wait above.
    _scenes->LoadMainScene();
}

}  // namespace Orvex
