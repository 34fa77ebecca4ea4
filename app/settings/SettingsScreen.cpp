/*
 * Wires the buttons that both settings screens share and shows the player's name. The buttons are
 * set up once on creation, while the name is read again at each opening.
 */
#include "app/settings/SettingsScreen.h"

#include "app/settings/SettingsLogout.h"
#include "engine/device/Device.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

void SettingsScreen::OnCreate() {
    OnTap(_closeButton, &SettingsScreen::GoBack);
    OnTap(_nicknameButton, [this] { Open("NameSelector"); });
    OnTap(_licensing, [this] { Open("Settings/Licensing"); });
    OnTap(_logoutButton, [this] { _logout->Logout(); });
    // The address is fetched now and kept by the button; a later change of the templates doesn't
    // reach a screen that already exists.
    OpenPage(_termsOfService, _gameMaster->TermsOfServiceUrl());
    OpenPage(_privacy, _gameMaster->PrivacyPolicyUrl());
}

void SettingsScreen::OpenPage(Slot<Button>& button, std::string url) {
    // The handler owns its copy of the address, since the parameter is gone by the time of the
    // tap.
    OnTap(button, [this, url = std::move(url)] { _device->OpenUrl(url); });
}

// Also on the way back from choosing another name.
void SettingsScreen::OnOpen() {
    if (_playerApi->HasNickname())
        _nickname->SetText(_playerApi->Player().nickname());
    else
        _nickname->SetTextKey("You have no name yet");
}

}  // namespace Orvex
