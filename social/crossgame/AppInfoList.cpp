/*
 * Loads the list of games once at creation and looks them up by key.
 */
#include "social/crossgame/AppInfoList.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "runtime/math/FirstOrNull.h"
#include "services/social/SocialApi.h"

namespace Orvex {

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(AppInfo, AppKey, GameImage, GameTitleKey, GameDescriptionKey,
                                                GameIdIos, GameIdAndroid, WebInfoLink, HelpArticleLink,
                                                ContactHelpArticleLink)

void AppInfoList::OnCreate() {
    const auto file = LoadJson(_files->Shipped() / "games.json");
    // If the file isn't an object or lacks the list, InfoList ends up empty and lookups find
    // nothing.
    if (file.is_object()) InfoList = file.value("InfoList", std::vector<AppInfo>());
}

const AppInfo* AppInfoList::GetInfoForApp(std::string_view appKey) const {
    return FirstOrNull(InfoList, [&](const AppInfo& info) { return info.AppKey == appKey; });
}

const AppInfo& AppInfoList::ThisGame() const {
    // Lets callers use the reference without a check: if this game isn't listed, they get empty
    // texts.
    static const AppInfo kNone;
    const AppInfo* here = GetInfoForApp(kThisGame);
    return here ? *here : kNone;
}

}  // namespace Orvex
