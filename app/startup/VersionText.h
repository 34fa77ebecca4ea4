/*
 * Builds the version text from the build settings whenever the label asks what to show.
 */
#pragma once

#include "engine/ui/Graphic.h"
#include "runtime/BuildConfig.h"

namespace Orvex {

// "1.63.2.7130719", or the short form "v1.63.2".
class VersionText : public Label {
public:
    // True gives the short form with the v and no build number.
    bool ShowInternalVersion = false;

protected:
    std::string ShownText() const override {
        const std::string name = BuildConfig::BUILD_VERSION_NAME;
        return ShowInternalVersion ? "v" + name : name + "." + BuildConfig::BUILD_VERSION_NUMBER;
    }
};

}  // namespace Orvex
