/*
 * Declares the common base of the settings screens, with the preferences as a component of their
 * own. Derived screens that override OnCreate or OnOpen have to call the version here as well, or
 * the shared buttons and the name stay unset.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/settings/SettingsPreferences.h"

namespace Engine {
class Device;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class PlayerApi;
class SettingsLogout;

// What both settings screens have.
class SettingsScreen : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;

protected:
    void OpenPage(Slot<Button>& button, std::string url);

    Inject<Device> _device;
    Inject<PlayerApi> _playerApi;
    // Within reach of derived screens because the classic one hides it for players without a name.
    Slot<Button> _nicknameButton{this, "nicknameButton"};

private:
    Slot<SettingsPreferences> _preferences{this, "preferences"};
    Slot<Label> _nickname{this, "nickname"};
    Slot<Button> _closeButton{this, "closeButton"}, _licensing{this, "licensing"},
        _termsOfService{this, "termsOfService"}, _privacy{this, "privacy"},
        _logoutButton{this, "logoutButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<SettingsLogout> _logout;
};

}  // namespace Orvex
