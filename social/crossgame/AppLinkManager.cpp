/*
 * Decides from the server's client settings whether another game is reached by a web page, by the
 * store or not at all, and opens it. LinkOf makes that choice, and an empty link means there is
 * nothing to open.
 */
#include "social/crossgame/AppLinkManager.h"

#include "app/screens/UiGenericConfirmation.h"
#include "engine/device/Device.h"
#include "protocol/social/SocialClientFeatures.pb.h"
#include "social/crossgame/SocialTexts.h"

namespace Orvex {

using Link = Corvane::Platform::Protos::SocialClientFeatures::CrossGameSocialClientSettingsProto;

std::string GetSafeUrl(const std::string& url) {
    return url.starts_with("http://") || url.starts_with("https://") ? url : "http://" + url;
}

AppLinkType AppLinkManager::Kind() const {
    const auto& known = _settings->CachedClientSettings();
    // Until the settings have arrived, no game has a link.
    return known ? known->AppLink : Link::NO_LINK;
}

std::string AppLinkManager::LinkOf(const AppInfo& app) const {
    // Compares addresses, not keys, so app has to be the entry from AppInfoList itself; a copy of
    // this game would get a link.
    if (&app == &_apps->ThisGame()) return "";
    if (Kind() == Link::WEB_LINK && !app.WebInfoLink.empty()) return GetSafeUrl(app.WebInfoLink);
    return Kind() == Link::APP_STORE_LINK && !app.GameIdAndroid.empty() ? app.GetApplicationUrl() : "";
}

const char* AppLinkManager::TapPrompt() const {
    return Kind() == Link::WEB_LINK ? "corvane_game_web_link_prompt" : "corvane_game_app_store_prompt";
}

Task<> AppLinkManager::OnClickAppLink(const AppInfo& app) {
    const std::string link = LinkOf(app);
    if (link.empty()) co_return;
    // Only the way to the store asks first; a web page opens at once.
    if (Kind() == Link::APP_STORE_LINK) {
        const std::string there = _texts->Text(app.GameTitleKey), store = _texts->Text("android_app_store");
        const bool leaves =
            co_await Confirm(*this, _texts->Format("confirm_switch_app_store_title", there, store),
                             _texts->Format("confirm_switch_app_store_description", there, store,
                                            _texts->Text(_apps->ThisGame().GameTitleKey)),
                             _texts->Text("corvane_profile_switch"), _texts->Text("corvane_profile_no"));
        if (!leaves) co_return;
    }
    _device->OpenUrl(link);
}

}  // namespace Orvex
