/*
 * Declares the newer settings screen, which adds a version label, help, notifications and links to
 * what SettingsScreen already wires.
 */
#pragma once

#include "app/settings/SettingsScreen.h"
#include "app/startup/SettingsTolkaController.h"

namespace Orvex {

class HelpDeskManager;
namespace PlatformAPI {
class LocalizationManager;
}

// The settings, the ways to help and to our pages.
class SettingsController_V2 : public SettingsScreen {
public:
    void OnCreate() override;

private:
    Slot<SettingsTolkaController> _tolka{this, "tolka"};
    Slot<Label> _version{this, "version"};
    // The quoted names tie the slots to nodes of the screen's layout, so a rename has to happen in
    // both places.
    Slot<Button> _notifications{this, "notifications"}, _getSupport{this, "getSupport"},
        _community{this, "community"}, _facebook{this, "facebook"}, _instagram{this, "instagram"},
        _twitter{this, "twitter"}, _telegram{this, "telegram"};
    Inject<HelpDeskManager> _helpDesk;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
