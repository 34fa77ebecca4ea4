#pragma once

#include "app/screens/Screen.h"
#include "app/startup/DownloadScreenAnimator.h"
#include "app/startup/VersionText.h"

namespace Corvane::Platform::Auth {
class AuthService;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class IWorldViewFactory;
class PingApi;
class PlayerApi;
namespace PlatformAPI {
class LocalizationManager;
}

// Lets the player in.
class LoginManager : public Screen {
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal&) override { OfferStart(""); }
    void OnBackKey() override {}  // there is nothing behind it
    void OfferStart(std::string status);
    Task<> Start();
    Task<bool> SignIn();

    Slot<Label> _statusText{this, "statusText"};
    Slot<VersionText> _versionText{this, "versionText"};
    Slot<DownloadScreenAnimator> _download{this, "download"};
    Slot<Button> _startButton{this, "startButton"};
    Inject<Corvane::Platform::Auth::AuthService> _authService;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PingApi> _pingApi;
    Inject<PlayerApi> _playerApi;
    Inject<IWorldViewFactory> _world;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
