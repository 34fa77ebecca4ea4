#pragma once

#include "app/startup/DownloadScreenAnimator.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

namespace PlatformAPI {
class LocalizationManager;
}

// Tells how much the game has to download, and how far that is.
class DownloadUi : public Component {
public:
    // Once the player has agreed.
    Task<> Ask(int64_t size);
    void ShowProgress(int64_t size, float done);

private:
    Slot<DownloadScreenAnimator> _animator{this, "animator"};
    Slot<Label> _message{this, "message"}, _packageSize{this, "packageSize"};
    Slot<ProgressBar> _progressBar{this, "progressBar"};
    Slot<Button> _startDownloadButton{this, "startDownloadButton"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// "1.50mb", or without the label "1.50". The percentage goes from 0 to 1.
std::string FormatByteSize(int64_t size, double percent, bool label);

}  // namespace Orvex
