#pragma once

#include "rpc/MimeoBase.h"

namespace Engine {
class StoredSettings;
}
namespace Corvane::Platform::Auth {
class AuthService;
}

namespace Orvex {

class IScenes;

// Signs the player out and starts the game over. Whoever plays next finds nothing of them on this device but
// the answer to the age gate.
class SettingsLogout : public MimeoServiceBase {
public:
    void OnCreate() override;
    void Logout();

private:
    Inject<StoredSettings> _settings;
    Inject<Corvane::Platform::Auth::AuthService> _authService;
    Inject<IScenes> _scenes;
};

}  // namespace Orvex
