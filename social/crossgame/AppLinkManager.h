#pragma once

#include "social/crossgame/AppInfoList.h"
#include "social/crossgame/ClientSettings.h"

namespace Engine {
class Device;
}

namespace Orvex {

class SocialTexts;

// The address with "http://" unless it says how it is to be opened.
std::string GetSafeUrl(const std::string& url);

// Whether other games can be reached from here, and how: the server says by what kind of link.
class AppLinkManager : public Service {
public:
    // Where a tap on that game leads; empty for nowhere.
    std::string LinkOf(const AppInfo& app) const;
    // Before it leaves for a store it asks.
    Task<> OnClickAppLink(const AppInfo& app);
    // The key of what stands beside an invitation.
    const char* TapPrompt() const;

private:
    AppLinkType Kind() const;

    Inject<AppInfoList> _apps;
    Inject<ClientSettingsService> _settings;
    Inject<Device> _device;
    Inject<SocialTexts> _texts;
};

}  // namespace Orvex
