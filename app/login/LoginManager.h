#pragma once

#include "app/screens/Screen.h"

namespace Corvane::Platform::Auth {
class AuthService;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class PingApi;

// Lets the player in.
class LoginManager : public Screen {
    void OnCreate() override;
    void OnBackKey() override {}  // there is nothing behind it
    Task<> Start();
    Task<bool> SignIn();

    Slot<Label> _statusText{this, "statusText"}, _versionText{this, "versionText"};
    Slot<Button> _startButton{this, "startButton"};
    Inject<Corvane::Platform::Auth::AuthService> _authService;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PingApi> _pingApi;
};

}  // namespace Orvex
