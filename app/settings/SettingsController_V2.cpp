/*
 * Registers the settings screen and fills in the newer of its two variants. A feature flag picks
 * the variant when the entry's function builds the screen, and both variants share the base class
 * that wires the common buttons.
 */
#include "app/settings/SettingsController_V2.h"

#include "app/localization/LocalizationManager.h"
#include "app/settings/Links.h"
#include "app/settings/SettingsUiController.h"
#include "app/support/HelpDeskManager.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/BuildConfig.h"

namespace Orvex {

// Or the screen that was there before it.
static const ScreenEntry kRow{
    kSettings,
    [](Node& node) -> Screen& {
        if (node.Scope().Get<GameMasterTemplateUpdate>().IsFeatureEnabled(FeatureFlags::SETTINGS_V2))
            return node.Add<SettingsController_V2>();
        return node.Add<SettingsUiController>();
    },
    {.title = "Settings", .icon = "settings"}};

void SettingsController_V2::OnCreate() {
    SettingsScreen::OnCreate();
    // A version name of 1.2 and a number of 34 read v1.2.34.
    _version->SetText(std::string("v") + BuildConfig::BUILD_VERSION_NAME + "." +
                      BuildConfig::BUILD_VERSION_NUMBER);
    OnTap(_notifications, [this] { Open("Settings/Notifications"); });
    OnTap(_getSupport, [this] { _helpDesk->ShowSupport(); });

    // Asked once, while the screen is created: the buttons keep the addresses picked here for as
    // long as this screen exists.
    const bool isGerman = _texts->Language() == "German";
    OpenPage(_community, Links::COMMUNITY);
    OpenPage(_facebook, Links::FACEBOOK);
    OpenPage(_instagram, Links::INSTAGRAM);
    OpenPage(_twitter, isGerman ? Links::TWITTER_GERMAN : Links::TWITTER);
    OpenPage(_telegram, isGerman ? Links::TELEGRAM_GERMAN : Links::TELEGRAM);
}

}  // namespace Orvex
