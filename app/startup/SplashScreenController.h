#pragma once

#include "engine/text/Culture.h"
#include "engine/ui/Widgets.h"
#include "runtime/text/Version.h"

namespace Orvex {

// Shows its slides one after the other and goes.
class SplashScreenController : public Component {
public:
    // Whose content is stored on this device, in a setting of that name.
    static constexpr const char* PLAYERPREF_KEY = "AssetBundleCacheSettings";
    struct CacheSettings {
        std::string BuildVersionName, BuildVersionNumber;
        std::optional<Version> BuildVersion() const { return Version::Parse(BuildVersionName); }
        int64_t BuildNumber() const { return ParseInteger(BuildVersionNumber).value_or(0); }
    };

    float Delay = 2;  // seconds that a slide stays

    void OnCreate() override;

private:
    Task<> Play();
    Slot<Element> _slides{this, "slides"};
    Slot<Panel> _cover{this, "cover"};
};

}  // namespace Orvex
