#pragma once

#include "engine/core/Scoped.h"

namespace Engine {
class Files;
}

namespace Orvex {

// A game of the maker. Its texts are keys.
struct AppInfo {
    std::string AppKey, GameImage, GameTitleKey, GameDescriptionKey;
    std::string GameIdIos, GameIdAndroid;  // in the stores
    std::string WebInfoLink, HelpArticleLink, ContactHelpArticleLink;

    // Its page in the phone's store.
    std::string GetApplicationUrl() const { return "market://details?id=" + GameIdAndroid; }
};

// All of them, as content/games.json lists them.
class AppInfoList : public Service {
public:
    void OnCreate() override;
    const AppInfo* GetInfoForApp(std::string_view appKey) const;
    const AppInfo& ThisGame() const;

    std::vector<AppInfo> InfoList;

private:
    Inject<Files> _files;
};

}  // namespace Orvex
