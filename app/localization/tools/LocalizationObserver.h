#pragma once

#include "engine/core/Component.h"

namespace Engine {
class Graphic;
}

namespace Orvex::Localization {

class LocalizationManagerAsset;
struct LocalizationData;

// On a text, while somebody collects the game's texts: notes what it says at first, and whether the game
// changes it.
class LocalizationObserver : public Component {
public:
    static constexpr const char* kDynamic = "---DYNAMIC----";

    bool HasChanged() const { return _changed; }
    const std::string& FirstText() const { return _firstText; }

    void OnStart() override;
    void OnUpdate() override;

private:
    LocalizationData* Record() const;  // null when there is none

    Inject<LocalizationManagerAsset> _collected{Need::Optional};
    Ref<Graphic> _label;
    std::string _firstText;
    bool _changed = false;
};

}  // namespace Orvex::Localization
