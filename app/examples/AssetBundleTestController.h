#pragma once

#include "engine/ui/Widgets.h"
#include "runtime/assets/ContentRequest.h"

namespace Orvex {

// For developers: shows a picture of the game's content, wherever it comes from.
class AssetBundleTestController : public Component {
public:
    std::string assetReferenceKey;

    void OnStart() override;

private:
    Slot<Picture> _testImage{this, "testImage"};
    ContentRequest<Texture> _request;
};

}  // namespace Orvex
