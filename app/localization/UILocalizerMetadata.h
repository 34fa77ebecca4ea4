#pragma once

#include "engine/core/Component.h"

namespace Orvex::Localization {

// On a text, for whoever collects the game's texts: tells in the log where it stands.
class UILocalizerMetadata : public Component {
public:
    std::string AssetPath;  // the layout it comes from

    void OnStart() override;
};

}  // namespace Orvex::Localization
