#pragma once

#include "engine/core/Component.h"

namespace Orvex::Localization {

// On a text, for whoever collects the game's texts: tells in the log where it stands.
class UILocalizerMetadata : public Component {
public:
    std::string AssetPath;  // the layout it comes from

    // The names from the root down to the node: "scene/ui/title"
    static std::string FullPath(const Node& node);
    void OnStart() override;
};

}  // namespace Orvex::Localization
