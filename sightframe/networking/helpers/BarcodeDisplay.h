#pragma once

#include "engine/ui/Graphic.h"
#include "sightframe/markers/QrMarkerGenerator.h"

namespace Sightframe {

// Shows the code of a session, for others to scan.
class BarcodeDisplay : public Component {
public:
    // In pixels of the screen: the middle of the code, and its corners.
    glm::vec2 Center{0};
    std::array<glm::vec2, 4> Points{};

    // None when the code couldn't be read again.
    std::optional<MarkerGenerationResult> GenerateBarcode(const MarkerMetadata& metadata,
                                                          bool showAfterGenerating);
    void Show(bool force = false);
    void Hide(bool force = false);
    bool IsShowing() const { return _isShowing; }

    void OnCreate() override { Hide(true); }

private:
    void Switch(bool on);

    Slot<Picture> _image{this, "image"};
    Slot<Panel> _borderImage{this, "borderImage", Need::Optional};
    Slot<Panel> _backgroundImage{this, "backgroundImage", Need::Optional};
    bool _generatedCode = false, _isShowing = false;
};

}  // namespace Sightframe
