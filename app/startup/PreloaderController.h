#pragma once

#include "engine/ui/Widgets.h"

namespace Engine {
class Files;
}

namespace Orvex {

class IScenes;

// Makes sure that the main scene's content is there, then opens it in place of this scene.
class PreloaderController : public Component {
public:
    void OnStart() override;

private:
    Task<> Load();
    Slot<Label> _txtProgress{this, "txtProgress"};
    Slot<ProgressBar> _progressBar{this, "progressBar"};
    Slot<Button> _startDownloadButton{this, "startDownloadButton"};
    Inject<IScenes> _scenes;
    Inject<Files> _files;
};

}  // namespace Orvex
