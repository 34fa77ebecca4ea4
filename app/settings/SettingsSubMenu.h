#pragma once

#include "app/screens/Screen.h"

namespace Engine {
class Files;
}

namespace Orvex {

class Choices;
class SocialApi;

// A page of the settings. It comes in from the side.
class SettingsSubMenu : public Screen {
public:
    void OnCreate() override;

private:
    Slot<Button> _backButton{this, "backButton"};
};

// Whose work the game builds on.
class SettingsLicensing : public SettingsSubMenu {
public:
    void OnCreate() override;

private:
    Slot<Label> _text{this, "text"};
    Inject<Files> _files;
};

class SettingsNotificationsSubMenu : public SettingsSubMenu {
public:
    void OnCreate() override;

private:
    using Refused = std::vector<std::string>;
    Task<> Load();
    Task<> Refuse(std::string category, bool refused, Toggle& toggle);

    Slot<Column> _listings{this, "listings"};
    Inject<Choices> _choices;
    Inject<SocialApi> _social;
    Refused _refused;  // also kinds that this screen doesn't show
};

}  // namespace Orvex
